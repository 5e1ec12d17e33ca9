/** What a scanner has read. */
export interface ScanResult {
  codeResult: { code: string };
}

/** A camera in the page that reads barcodes. */
export interface WebScanner {
  start(): Promise<void>;
  stop(): void;
}

/** The answer of a scanner that could not start begins with it. */
export const SCAN_ERROR = 'ERROR: ';
