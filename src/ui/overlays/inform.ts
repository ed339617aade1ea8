// Tells something from where a window begins: what shows it comes with the planner's code, for which no small window should wait.

export const inform = async (text: string): Promise<void> => (await import('./toast.ts')).showInfo(text)
