/** What only happens once all areas are there: runs that are under way, people who have signed. */
const stories: (() => void)[] = []

/** Tells a part of the plant's story, at the start and after each reset. */
export const story = (tell: () => void) => stories.push(tell)

export const tellStories = () => stories.forEach((tell) => tell())
