// How a command is declared: what its payload holds and what it answers. Sender and handler are both typed against that.
import type { PlainRecord } from '../../core/base/json.ts'
import type { Check } from '../checks.ts'

export interface CommandResult<Data = unknown> {
  readonly ok: boolean
  readonly value?: string
  readonly data?: Data
  /** For the person who asked. */
  readonly message?: string
  readonly code?: string
  /** Only the settings window may see the answer. */
  readonly private?: true
}

/** A member that is left out when it does not fit; any other misfit refuses the whole command. */
interface Lenient<Value> {
  readonly keeps: Check<Value>
}
type Members = Readonly<Record<string, Check | Lenient<unknown>>>
type ValueOf<Member> =
  Member extends Lenient<infer Value> ? Value | undefined : Member extends Check<infer Value> ? Value : never
type Payload<M extends Members> = {
  readonly [Name in keyof M as undefined extends ValueOf<M[Name]> ? never : Name]: ValueOf<M[Name]>
} & { readonly [Name in keyof M as undefined extends ValueOf<M[Name]> ? Name : never]?: ValueOf<M[Name]> }

export interface Command<Given = unknown, Data = unknown> {
  /** Refused while the open planner can't be read or changed. */
  readonly needsPlanner: boolean
  /** The declared members of a payload, or null when it does not fit. */
  readonly read: (payload: PlainRecord) => Given | null
  /** Carries the type of the answer's `data`, and no value. */
  readonly data?: Data
}

export function command<M extends Members, Data = never>(
  members: M,
  options: { readonly needsPlanner?: boolean; readonly data?: Data } = {},
): Command<keyof M extends never ? Readonly<Record<string, never>> : Payload<M>, Data> {
  return {
    needsPlanner: options.needsPlanner ?? true,
    read(payload) {
      const given: Record<string, unknown> = {}
      for (const [name, member] of Object.entries(members)) {
        const value = payload[name]
        const fits = 'keeps' in member ? member.keeps(value) : member(value)
        if (!fits && !('keeps' in member)) return null
        if (fits && value !== undefined) given[name] = value
      }
      return given as never
    },
  }
}

export const ifFits = <Value>(keeps: Check<Value>): Lenient<Value> => ({ keeps })

/** For commands that move or show something, or concern the shelf or the device: they work without an open planner. */
export const free = { needsPlanner: false } as const

/** Among the options of a command: the type of its answer's `data`. */
export const answers = <Data>(): { readonly data?: Data } => ({})

export type PayloadOf<C> = C extends Command<infer Given> ? Given : never
export type ResultOf<C> = C extends Command<unknown, infer Data> ? CommandResult<Data> : never

/** A function for each command of a table. One that answers nothing has succeeded. */
export type Handlers<Table> = {
  readonly [Name in keyof Table]: (
    payload: PayloadOf<Table[Name]>,
  ) => ResultOf<Table[Name]> | void | Promise<ResultOf<Table[Name]> | void>
}
