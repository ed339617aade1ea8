// Controls that panes, dialogs and editors use as they are: grouped on the touch forms, flat in the desktop windows.
// This is the one place that chooses the look; it does so at every drawing.
import type { ComponentType, CSSProperties } from 'react'
import { FlatOptionButton, OptionButton } from './controls/buttons.tsx'
import { DateChip, FlatDateChip } from './controls/dates.tsx'
import { FlatTextField, TextField } from './controls/fields.tsx'
import { FlatKeyCap, KeyCap } from './controls/keys.tsx'
import { FlatCheck, FlatSegmented, FlatSwitch, LabeledSwitch, Segmented, Switch } from './controls/switches.tsx'
import {
  FlatCard,
  FlatFooter,
  FlatRow,
  FlatRowText,
  FlatSectionHead,
  Footer,
  Group,
  Row,
  type RowProps,
  RowText,
  SectionHead,
} from './lists/grouped.tsx'
import { isTouchForm } from './state/device.ts'

export { ConfirmDialog, KitSheet } from './overlays/dialogs.tsx'

function groupedOrFlat<Props extends object>(Grouped: ComponentType<Props>, Flat: ComponentType<Props>) {
  return function Adaptive(props: Props) {
    return isTouchForm() ? <Grouped {...props} /> : <Flat {...props} />
  }
}

export const KitFooter = groupedOrFlat(Footer, FlatFooter)
export const KitSectionHead = groupedOrFlat(SectionHead, FlatSectionHead)
export const KitSection = groupedOrFlat(Group, FlatCard)
export const KitRowText = groupedOrFlat(RowText, FlatRowText)
export const KitSwitch = groupedOrFlat(Switch, FlatSwitch)
export const KitCheck = groupedOrFlat(LabeledSwitch, FlatCheck)
export const KitTextField = groupedOrFlat(TextField, FlatTextField)
export const KitDateChip = groupedOrFlat(DateChip, FlatDateChip)
export const KitOption = groupedOrFlat(OptionButton, FlatOptionButton)
export const KitKeyCap = groupedOrFlat(KeyCap, FlatKeyCap)
export const KitSegmented = ((props) =>
  isTouchForm() ? <Segmented {...props} /> : <FlatSegmented {...props} />) as typeof Segmented

export const KitRow = (props: RowProps) =>
  isTouchForm() ? <Row {...props} style={groupedRowStyle(props.style)} /> : <FlatRow {...props} />

/** Of a flat row's style only what arranges it holds in a group; colours and borders are the group's own. */
function groupedRowStyle(flat: CSSProperties = {}): CSSProperties {
  const { alignItems, flexWrap, paddingLeft, background } = flat
  return {
    ...(alignItems && { alignItems }),
    ...(flexWrap && { flexWrap }),
    ...(typeof paddingLeft === 'number' && { paddingLeft: paddingLeft + 16 }),
    ...(background && { background: 'var(--qm-grouped-bg)' }),
  }
}
