/** How a basket was created. */
export enum OrderOrigin {
  NEW = 'new',
  REORDER = 'reorder',
  FAVORITE = 'favorite',
  TRANSFER = 'transfer',
}
