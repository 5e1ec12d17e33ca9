/*
 * Encodes a text as a matrix of modules and draws the dark ones as a single SVG path. The matrix
 * is a computed signal that both the path and the view box read, so a text is encoded once and
 * again only when it changes.
 */
import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import { encode } from 'uqr';

/** Shows a text as a QR code, always black on white. The parent adds the white margin that scanners need. */
@Component({
  selector: 'app-qr-code',
  template: `
    <svg role="img" shape-rendering="crispEdges" [attr.aria-label]="label()" [attr.viewBox]="viewBox()">
      <path fill="#000" [attr.d]="modules()" />
    </svg>
  `,
  styles: `
    :host,
    svg {
      display: block;
      width: 100%;
      background: #fff;
      forced-color-adjust: none;
    }
    /* With the system's own colours, the background may be dark, so add a margin. */
    @media (forced-colors: active) {
      :host {
        box-sizing: content-box;
        padding: 2rem;
      }
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class QrCodeComponent {
  readonly text = input.required<string>();
  readonly label = input.required<string>();

  /**
   * Level Q still scans with about a quarter of the symbol damaged. Without a border, the view box
   * ends exactly at the outer modules.
   */
  private readonly code = computed(() => encode(this.text(), { ecc: 'Q', boostEcc: false, border: 0 }));
  protected readonly viewBox = computed(() => `0 0 ${this.code().size} ${this.code().size}`);
  /**
   * Each dark module becomes a closed unit square: column 3 of row 2 gives "M3 2h1v1h-1z".
   */
  protected readonly modules = computed(() =>
    this.code()
      .data.flatMap((row, y) => row.map((isDark, x) => (isDark ? `M${x} ${y}h1v1h-1z` : '')))
      .join(''),
  );
}
