import { HttpContext, HttpHeaders, HttpParams } from '@angular/common/http';

export interface GorvelRequestOptions {
  /** In lower case, such as "get". */
  method: string;
  url: string;
  /** Also contains the "ui-" headers, which control the response cache and are never sent. */
  headers?: HttpHeaders;
  params?: HttpParams;
  /** "response" returns the model that was built from the response; otherwise the caller gets the body. */
  observe?: 'response';
  body?: unknown;
  responseType?: 'json' | 'text' | 'blob' | 'arraybuffer';
  /**
   * Whether the request may share the response to an identical one. By default, only reads and deletions do. "pending"
   * shares only a request without a response yet, and sends another one if that fails.
   */
  share?: boolean | 'pending';
  /** With `observe`: whether to return the response itself instead of the model. */
  disableResponseMapping?: boolean;
  /** Options for the interceptors. */
  context?: HttpContext;
}
