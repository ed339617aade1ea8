// What is said where a task is carried to another day.
import { textTable } from '../texts/text-table.ts'

/** The rows of `block` say why a day cannot be chosen. */
export const carryText = textTable({
  menu: ['다른 날로 넘기기…', 'Carry to Another Day…'],
  mark: ['→ 표시', 'marks →'],
  title: ['다른 날로 넘기기', 'Carry to Another Day'],
  hint: ['→ 표시를 하고, 고른 날에 같은 할 일을 적어요.', 'Marks it → and writes the same task on the day you pick.'],
  here: ['이 날로 넘기기', 'Carry Here'],
  done: ['할 일을 {date}로 넘겼어요.', 'Carried the task to {date}.'],
  'block.hidden': ['2주 안의 보이는 날만 고를 수 있어요', 'Pick a shown day within two weeks'],
  'block.struck': ['취소선 할 일은 넘기지 않아요', 'Struck tasks are not carried'],
  'block.touched': ['넘긴 할 일을 이미 고쳤어요', 'The carried task was already changed'],
  'block.same': ['이미 이 날로 넘겼어요', 'Already carried to this day'],
})
