// Texts of the monthly page and of the tools that write on paper.

import { textTable } from '../texts/text-table.ts'

export const toolText = textTable({
  'nav.monthly': ['월간', 'Monthly'],
  'weekMark.a11y': ['일간 장에 메모지 · 스티커 있음', 'Memo pads or stickers on the daily page'],
  'tools.group': ['종이', 'Paper'],
  'tools.groupHelp': [
    '속지 위에 쓰는 도구 — 필기 펜 (P) · 필기 형광펜 · 글 상자. 지우개 (E) 는 필기도 지워요',
    'Tools for writing on inserts — Pen (P), Marker, Text Box. The eraser (E) erases handwriting too',
  ],
  'tools.menu': ['종이 도구', 'Paper Tools'],
  'tools.color': ['색', 'Color'],
  'tools.width': ['굵기', 'Width'],
  'tools.photo': ['사진 넣기…', 'Add Photo…'],
  'tools.hand': ['손으로 (도구 끄기)', 'Hand (Tools Off)'],
})
