// A sample planner is marked as one in lists, unless its name says so already.

export const looksLikeSample = (name: string): boolean => name.includes('예시') || /\bsample\b/i.test(name)
