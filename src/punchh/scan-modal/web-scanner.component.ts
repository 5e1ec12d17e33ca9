import { ChangeDetectionStrategy, Component, ElementRef, OnDestroy, output, viewChild } from '@angular/core';
import { ScanResult, WebScanner } from './web-scanner';

/** Supported by some browsers, but not yet in TypeScript's types. */
interface BarcodeDetector {
  detect(picture: HTMLVideoElement): Promise<{ rawValue: string }[]>;
}
declare global {
  interface Window {
    BarcodeDetector?: new () => BarcodeDetector;
  }
}

/** Interval between scans: quick enough for the guest, and saves battery. */
const LOOK_AGAIN_MS = 200;

/** Shows the camera's image until the browser finds a barcode. */
@Component({
  selector: 'app-web-scanner',
  template: '<video #video muted playsinline aria-label="Camera"></video>',
  styles: `
    video {
      display: block;
      width: 100%;
      aspect-ratio: 4 / 3;
      object-fit: cover;
      background: #000;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class WebScannerComponent implements WebScanner, OnDestroy {
  readonly valueChanges = output<ScanResult>();

  private readonly video = viewChild.required<ElementRef<HTMLVideoElement>>('video');
  private camera?: MediaStream;
  private isStopped = false;

  async start(): Promise<void> {
    if (!window.BarcodeDetector) throw new Error('This browser reads no barcodes.');
    const detector = new window.BarcodeDetector();
    this.camera = await navigator.mediaDevices.getUserMedia({ video: { facingMode: 'environment' } });
    // If the dialog was closed during the permission prompt, turn the camera off again.
    if (this.isStopped) return this.stop();
    const video = this.video().nativeElement;
    video.srcObject = this.camera;
    await video.play();
    void this.look(detector, video);
  }

  stop(): void {
    this.isStopped = true;
    this.camera?.getTracks().forEach((track) => track.stop());
  }

  ngOnDestroy(): void {
    this.stop();
  }

  private async look(detector: BarcodeDetector, video: HTMLVideoElement): Promise<void> {
    // Ignore an unreadable image and try the next one.
    const [found] = await detector.detect(video).catch(() => []);
    if (this.isStopped) return;
    if (found) this.valueChanges.emit({ codeResult: { code: found.rawValue } });
    else setTimeout(() => void this.look(detector, video), LOOK_AGAIN_MS);
  }
}
