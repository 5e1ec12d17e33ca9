import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import { encode } from 'uqr';

/** A text as a QR code, always black on white. The white around it, which scanners need, is up to its place. */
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
    /* Where the system sets the colours, the ground around it may be dark. */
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

  private readonly code = computed(() => encode(this.text(), { ecc: 'Q', boostEcc: false, border: 0 }));
  protected readonly viewBox = computed(() => `0 0 ${this.code().size} ${this.code().size}`);
  protected readonly modules = computed(() =>
    this.code()
      .data.flatMap((row, y) => row.map((isDark, x) => (isDark ? `M${x} ${y}h1v1h-1z` : '')))
      .join(''),
  );
}
