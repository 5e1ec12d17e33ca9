/** The layouts of a product page. The product's metadata "pdp-layout" can name one of them. */
export enum PdpLayout {
  MODAL = 'modal',
  PRODUCT_IMAGE_RIGHT = 'product_image_right',
  PRODUCT_IMAGE_LEFT = 'product_image_left',
  PRODUCT_IMAGE_TOP = 'product_image_top',
}

/** The layouts of a product's options, in the metadata "pdp-form". All except the accordion look like the default. */
export enum PdpFormType {
  DEFAULT = 'default',
  MODAL_DEFAULT = 'modal_default',
  IMAGES_GRID = 'images_grid',
  PIZZA_BUILDER = 'pizza_builder',
  ACCORDION = 'accordion',
}
