; Installs Quillmoor for one user. /S asks nothing, and /RUN starts the program afterwards.
; scripts/package.mjs defines VERSION, APP_ID, FILES, ICON and OUT.
Target amd64-unicode
ManifestDPIAware true
RequestExecutionLevel user
; Else a silent run would pass over a file that it cannot write, and report success.
AllowSkipFiles off
Name "Quillmoor"
BrandingText "Quillmoor ${VERSION}"
OutFile "${OUT}"

VIProductVersion "${VERSION}.0"
VIAddVersionKey /LANG=0 ProductName "Quillmoor"
VIAddVersionKey /LANG=0 FileDescription "Quillmoor"
VIAddVersionKey /LANG=0 FileVersion "${VERSION}"
VIAddVersionKey /LANG=0 LegalCopyright ""

!include FileFunc.nsh
!include LogicLib.nsh
!include MUI2.nsh

; The folder is replaced and removed whole, so nobody may name another one.
!define HOME "$LOCALAPPDATA\Programs\Quillmoor"
!define NEW "${HOME}.new"
!define OLD "${HOME}.old"
!define ENTRY "$SMPROGRAMS\Quillmoor.lnk"
!define WINDOWS "Software\Microsoft\Windows\CurrentVersion"
!define LISTED "${WINDOWS}\Uninstall\Quillmoor"

!define MUI_ICON "${ICON}"
!define MUI_UNICON "${ICON}"
!define MUI_INSTFILESPAGE_FINISHHEADER_SUBTEXT ""
!insertmacro MUI_PAGE_INSTFILES
!define MUI_UNCONFIRMPAGE_TEXT_TOP "$(PlannersStay)"
!insertmacro MUI_UNPAGE_CONFIRM
!insertmacro MUI_UNPAGE_INSTFILES
AutoCloseWindow true
ShowInstDetails nevershow

; The system's language chooses; the first one is for all others.
!insertmacro MUI_LANGUAGE English
!insertmacro MUI_LANGUAGE Korean
LangString StillOpen ${LANG_ENGLISH} "Quillmoor is still open. Quit it, also from its tray icon, and try again."
LangString StillOpen ${LANG_KOREAN} "Quillmoor 가 아직 열려 있어요. 트레이 아이콘에서도 끝낸 뒤 다시 해 보세요."
LangString NotReplaced ${LANG_ENGLISH} "Quillmoor could not be installed. Nothing was changed."
LangString NotReplaced ${LANG_KOREAN} "Quillmoor 를 설치하지 못했어요. 바뀐 것은 없어요."
LangString PlannersStay ${LANG_ENGLISH} "Quillmoor will be removed. Your planners stay on this computer."
LangString PlannersStay ${LANG_KOREAN} "Quillmoor 를 지워요. 플래너 기록은 이 PC 에 그대로 남아요."

; A program that runs cannot be opened for writing. An update waits half a minute for it; a person is asked after a moment.
!macro WaitForTheEnd
  StrCpy $1 0
  ${DoWhile} ${FileExists} "${HOME}\Quillmoor.exe"
    ClearErrors
    FileOpen $0 "${HOME}\Quillmoor.exe" a
    ${IfNot} ${Errors}
      FileClose $0
      ${Break}
    ${EndIf}
    IntOp $1 $1 + 1
    ${If} $1 >= 120
    ${OrIfNot} ${Silent}
    ${AndIf} $1 >= 8
      ${IfNot} ${Cmd} `MessageBox MB_RETRYCANCEL|MB_ICONEXCLAMATION "$(StillOpen)" /SD IDCANCEL IDRETRY`
        SetErrorLevel 2
        Quit
      ${EndIf}
      StrCpy $1 0
    ${EndIf}
    Sleep 250
  ${Loop}
!macroend

; A virus scanner holds new files for a moment. Leaves the error flag set when it fails.
!macro RenamePatiently from to
  ${For} $1 1 20
    ClearErrors
    Rename "${from}" "${to}"
    ${IfNot} ${Errors}
      ${Break}
    ${EndIf}
    Sleep 250
    SetErrors
  ${Next}
!macroend

Section
  SetDetailsPrint none
  !insertmacro WaitForTheEnd
  ; An earlier run was cut off between its two renamings.
  ${IfNot} ${FileExists} "${HOME}\*.*"
    Rename "${OLD}" "${HOME}"
  ${EndIf}
  RMDir /r "${OLD}"
  RMDir /r "${NEW}"

  ; Beside the old program, which stays whole until the new one is.
  SetOutPath "${NEW}"
  File /r "${FILES}"
  WriteUninstaller "${NEW}\Uninstall.exe"
  ; The working folder cannot be renamed. The Start menu entry takes this one for the program's.
  SetOutPath "$PROFILE"

  ClearErrors
  ${If} ${FileExists} "${HOME}\*.*"
    !insertmacro RenamePatiently "${HOME}" "${OLD}"
  ${EndIf}
  ${IfNot} ${Errors}
    !insertmacro RenamePatiently "${NEW}" "${HOME}"
    ${If} ${Errors}
      Rename "${OLD}" "${HOME}"
      Call GiveUp
    ${EndIf}
  ${Else}
    Call GiveUp
  ${EndIf}
  RMDir /r "${OLD}"

  ; An entry that is there bears the id that the program has written into it.
  ${IfNot} ${FileExists} "${ENTRY}"
    CreateShortcut "${ENTRY}" "${HOME}\Quillmoor.exe"
  ${EndIf}
  WriteRegStr HKCU "${LISTED}" DisplayName "Quillmoor"
  WriteRegStr HKCU "${LISTED}" DisplayVersion "${VERSION}"
  WriteRegStr HKCU "${LISTED}" DisplayIcon "${HOME}\Quillmoor.exe"
  WriteRegStr HKCU "${LISTED}" InstallLocation "${HOME}"
  WriteRegStr HKCU "${LISTED}" UninstallString '"${HOME}\Uninstall.exe"'
  WriteRegStr HKCU "${LISTED}" QuietUninstallString '"${HOME}\Uninstall.exe" /S'
  WriteRegDWORD HKCU "${LISTED}" NoModify 1
  WriteRegDWORD HKCU "${LISTED}" NoRepair 1
SectionEnd

Function GiveUp
  MessageBox MB_OK|MB_ICONSTOP "$(NotReplaced)" /SD IDOK
  Abort
FunctionEnd

Function StartIfWanted
  ${GetParameters} $0
  ClearErrors
  ${GetOptions} $0 "/RUN" $1
  ${IfNot} ${Errors}
  ${OrIfNot} ${Silent}
    Exec '"${HOME}\Quillmoor.exe"'
  ${EndIf}
FunctionEnd

Function .onInstSuccess
  Call StartIfWanted
FunctionEnd

; Whoever pressed the toast's button gets the old program back.
Function .onInstFailed
  SetOutPath "$PROFILE"
  RMDir /r "${NEW}"
  ${If} ${Silent}
    Call StartIfWanted
  ${EndIf}
FunctionEnd

; The planners lie in the data folder, which nothing here touches.
Section Uninstall
  SetDetailsPrint none
  !insertmacro WaitForTheEnd
  SetOutPath "$TEMP"
  RMDir /r "${HOME}"
  RMDir /r "${OLD}"
  RMDir /r "${NEW}"
  Delete "${ENTRY}"
  DeleteRegKey HKCU "Software\Classes\quillmoor"
  DeleteRegValue HKCU "${WINDOWS}\Run" "${APP_ID}"
  DeleteRegValue HKCU "${WINDOWS}\Explorer\StartupApproved\Run" "${APP_ID}"
  DeleteRegKey HKCU "${LISTED}"
SectionEnd
