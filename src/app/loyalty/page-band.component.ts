/*
 * Lays out a band with the projected content beside a decorative image. The image is positioned
 * absolutely and takes up no room, so the padding of the content's box has to keep the text clear
 * of it: at the right, or below the text on very narrow screens. A change of the image's height
 * needs a matching padding.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';

/**
 * A page's coloured header, with its title and an image of the food folder: `<app-page-band
 * picture="star"><h1>…</h1></app-page-band>`.
 */
@Component({
  selector: 'app-page-band',
  host: { class: 'sky-band' },
  template: `
    <div><ng-content /></div>
    <img [src]="'assets/images/food/' + picture() + '.webp'" alt="" />
  `,
  styles: `
    :host {
      position: relative;
      display: block;
      padding-block: var(--space-4) 1.75rem;
    }
    div {
      min-height: 5.5rem;
      padding-right: 7rem;
    }
    img {
      position: absolute;
      right: 0.5rem;
      bottom: 0.625rem;
      height: 7rem;
    }
    @media (max-width: 19em) {
      div {
        padding: 0 0 6rem;
      }
    }
    @media (min-width: 1024px) {
      :host {
        padding-block: 2.25rem 2.875rem;
      }
      div {
        padding-right: 14rem;
      }
      img {
        right: calc(var(--page-margin) + 2.5rem);
        height: 10rem;
      }
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class PageBandComponent {
  readonly picture = input.required<string>();
}
