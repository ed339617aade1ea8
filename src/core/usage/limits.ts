// How much the usage statistics may keep and send.

export const USAGE_LIMITS = {
  /** Of one report. */
  maxBytes: 8192,
  queueMax: 14,
  queueDays: 14,
  batchMax: 7,
  countCap: 999,
  stateBytes: 65_536,
  monthBytes: 102_400,
  /** Inserted pages whose days of use are counted. */
  reuseMax: 400,
  /** Days of silence after the receiver has asked for it. */
  killDays: 30,
  sessionMax: 8,
  sessionNames: 30,
} as const
