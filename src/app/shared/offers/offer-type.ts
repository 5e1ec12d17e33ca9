/** Types of offers that need certain items. An offer's key can also contain an amount, such as "bundle3". */
export enum OfferType {
  FREEX = 'freex',
  X4 = 'x4',
  FREEXWY = 'freexwy',
  BOGO = 'bogo',
  BOGO2FORCHOICE = 'bogo2forChoice',
  BUNDLE = 'bundle',
  BUNDLENOCHOICE = 'bundlenochoice',
}
