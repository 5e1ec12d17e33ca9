/** Returns a category's name without the text in brackets. */
export const baseCategoryName = (name: string) => name.replace(/[^a-z\d_]*\(.*\)[^a-z\d_]*/i, '');
