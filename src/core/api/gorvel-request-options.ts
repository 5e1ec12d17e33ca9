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
  /** `true` lets a change share an identical request, as reads do. `false` prevents it for a read or deletion. */
  share?: boolean;
  /** With `observe`: whether to return the response itself instead of the model. */
  disableResponseMapping?: boolean;
  /** Options for the interceptors. */
  context?: HttpContext;
}
