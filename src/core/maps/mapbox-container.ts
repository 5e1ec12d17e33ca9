/** Ids of the elements in which the three maps live. */
export enum MapboxContainer {
  desktop = 'mapbox',
  mobile = 'mapboxM',
  modal = 'mapboxModal',
}
