/** Returns a category's name without the text from the first to the last bracket, and the signs around it. */
export const baseCategoryName = (name: string) => name.replace(/[^a-z\d_]*\(.*\)[^a-z\d_]*/i, '');
