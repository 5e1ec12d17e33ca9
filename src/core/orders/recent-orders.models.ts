/** One of the tabs between which a brand may split the member's orders. */
export interface Tab {
  id: string;
  label: string;
  selected: boolean;
}
