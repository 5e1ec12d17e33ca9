/** The result of a scan. */
export interface ScanResult {
  codeResult: { code: string };
}

/** A camera in the page that reads barcodes. */
export interface WebScanner {
  start(): Promise<void>;
  stop(): void;
}

/** Prefix of the result if the scanner could not start. */
export const SCAN_ERROR = 'ERROR: ';
