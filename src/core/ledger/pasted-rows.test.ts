/*
 * Runs tables copied from spreadsheets, statements and receipts through `pastedRows` and checks
 * which ledger entries come out. Each table becomes tab-separated text and is pasted at the item
 * column of row 0, on a sheet where nothing is written. The patch that comes back is keyed by
 * field and row, so it is folded into one "item|category|amount" text per row before it is
 * compared. With no categories passed in, a category can come only from the layout of the words,
 * as "Lessons" behind "Sofia lesson" does.
 */
import { expect, test } from 'vitest'
import type { Currency } from './money.ts'
import { pastedRows } from './pasted-rows.ts'
import { rowsBelow, SHEET_ROWS } from './rows.ts'

/** Tables as people copy them, with "|" between their cells, and each entry as item, category and amount; "+" is income. */
const tables: Record<string, readonly [Currency, copied: string, entries: readonly string[]]> = {
  'lots of an auction': [
    'USD',
    `17|Carriage clock|300-400|£420.00
     18|Brass bell|20-30|35
     19|Pair of decanters|80-120|unsold
     20|Oak chest|1,000-1,500|1,400
     21|Piano stool`,
    [
      '17 Carriage clock 300-400||£420.00',
      '18 Brass bell 20-30||35',
      '19 Pair of decanters 80-120 unsold||',
      '20 Oak chest 1,000-1,500||1,400',
      '21 Piano stool||',
    ],
  ],
  'lots without any price': [
    'USD',
    '21|Rug, moth|50-80|\n22|Mirror|withdrawn',
    ['21 Rug, moth 50-80||', '22 Mirror withdrawn||'],
  ],
  'a single lot': ['USD', '24|Piano stool', ['24 Piano stool||']],
  'a room and empty cells': ['USD', '207|Insurance||', ['207 Insurance||']],
  'a rent roll': [
    'USD',
    'Room|Tenant|Rent\n101|Kim|500\n102|Lee|\n201|Park|450',
    ['101 Kim||500', '102 Lee||', '201 Park||450'],
  ],
  'a Korean rent roll': [
    'KRW',
    '101호|김민수|450,000|\n102호|공실||수리 중\n201호|이영희|500,000|',
    ['101호 김민수||450,000', '102호 공실 수리 중||', '201호 이영희||500,000'],
  ],
  'an account with money out and in': [
    'USD',
    `Date|Description|Money out|Money in|Balance
     |Opening balance|||500.00
     03 Dec 2026|GREEN STORES 3212|23.45||476.55
     04 Dec 2026|SALARY||2,100.00|2,576.55`,
    ['Opening balance||', '03 Dec 2026 GREEN STORES 3212||23.45', '04 Dec 2026 SALARY||+2,100.00'],
  ],
  'income beside expenses': [
    'KRW',
    '날짜|내용|수입|지출\n1/2|월급|3,000,000|\n1/3|점심||9,000',
    ['1/2 월급||+3,000,000', '1/3 점심||9,000'],
  ],
  'a card statement with approval numbers': [
    'KRW',
    '12/01|빵집|30012345|4,500|일시불\n12/02|시장|30012399|52,300|3개월',
    ['12/01 빵집 30012345 일시불||4,500', '12/02 시장 30012399 3개월||52,300'],
  ],
  'the end of a card number': [
    'USD',
    '12/01/2026|Coffee|1234|5.40\n12/02/2026|Books|1234|25',
    ['12/01/2026 Coffee 1234||5.40', '12/02/2026 Books 1234||25'],
  ],
  'a receipt with its total': [
    'KRW',
    '품명|단가|수량|금액\n커피|4,500|2|9,000\n케이크|6,500|1|6,500\n합계|||15,500',
    ['커피 4,500 2||9,000', '케이크 6,500 1||6,500', '합계 15,500||'],
  ],
  'a receipt that lacks a price': [
    'USD',
    'Milk|2|3.20\nEggs|12|\nBread|2.10\nTotal||5.30',
    ['Milk 2||3.20', 'Eggs 12||', 'Bread||2.10', 'Total 5.30||'],
  ],
  'a receipt with nothing but its total': ['USD', 'Milk|\nBread|\nTotal|5.30', ['Milk||', 'Bread||', 'Total||5.30']],
  'numbered lines': ['USD', '1.|Paper|12.00\n2.|Ink|\n3.|Stamps|9', ['1. Paper||12.00', '2. Ink||', '3. Stamps||9']],
  'a shopping list': ['USD', '2|milk\n1|bread\n12|eggs', ['2 milk||', '1 bread||', '12 eggs||']],
  'a Korean shopping list': ['KRW', '우유|2\n계란|10', ['우유 2||', '계란 10||']],
  'prices in front': ['KRW', '4500|커피\n1500|버스', ['커피||4500', '버스||1500']],
  'prices without cents': ['USD', '1/5|Lunch|12\n1/6|Bus|3', ['1/5 Lunch||12', '1/6 Bus||3']],
  'days that look like amounts': ['KRW', '12.24|파티 준비\n12.25|선물', ['12.24 파티 준비||', '12.25 선물||']],
  'words behind a number': ['USD', 'Bus|09:30\nPlumber|010-1234-5678', ['Bus 09:30||', 'Plumber 010-1234-5678||']],
  'rows of different lengths': [
    'USD',
    'Sofia lesson|Lessons|45.00\nBook club|15\nHall|Rent|120.00\nCoffee|Club||4',
    ['Sofia lesson|Lessons|45.00', 'Book club||15', 'Hall|Rent|120.00', 'Coffee|Club|4'],
  ],
  'Korean rows of different lengths': [
    'KRW',
    '레슨|수업|45,000\n책모임|15000\n간식|2',
    ['레슨|수업|45,000', '책모임||15000', '간식 2||'],
  ],
  'what is no amount yet': ['USD', 'Pens|3 x 12.50', ['Pens||3 x 12.50']],
}
for (const [name, [currency, copied, entries]] of Object.entries(tables))
  test(`${name} can be pasted into a ledger`, () => {
    // The indent of the template literals goes, or it would become part of each line's first cell.
    // Only spaces are taken, so a line that starts with "|" keeps its empty first cell: "|Opening
    // balance|||500.00" still has five cells, in step with its header.
    const text = copied.replace(/\n */g, '\n').replaceAll('|', '\t')
    // Null comes back only for a single line without a tab inside it, so even "24|Piano stool"
    // gets past the `!`. No table has more lines than the sheet has rows, so `left` is not looked
    // at.
    const { fields } = pastedRows(undefined, 'li', 0, text, [], currency)!
    // All rows of the sheet are read, not just as many as are expected, so a surplus entry fails
    // the test too.
    const read = rowsBelow(SHEET_ROWS).map((row) => {
      // The patch leaves out empty values, hence the fallback to an empty text.
      const [item, category, amount] = ['li', 'lc', 'la'].map((field) => fields[field + row] ?? '')
      // An expense has no `lk` field. The salary has "i" in `lk2` and "2,100.00" in `la2`, which
      // reads as "+2,100.00".
      return `${item}|${category}|${fields[`lk${row}`] ? '+' : ''}${amount}`
    })
    // Untouched rows read as "||" and drop out, so the order of the entries is checked but not
    // their row numbers. A sign left in a row without words would read as "||+" and fail.
    expect(read.filter((entry) => entry !== '||')).toEqual(entries)
  })
