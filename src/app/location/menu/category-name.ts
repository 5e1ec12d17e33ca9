/** What a category is called: its name without what stands in brackets. */
export const baseCategoryName = (name: string) => name.replace(/[^a-z\d_]*\(.*\)[^a-z\d_]*/i, '');
