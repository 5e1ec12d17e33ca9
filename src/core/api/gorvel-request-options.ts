import { HttpContext, HttpHeaders, HttpParams } from '@angular/common/http';

/** One request of an API client to the platform, as `ApiHelper.gorvelRequest` takes it. */
export interface GorvelRequestOptions {
  /** In lower case: "get", "post", "put", "delete", "head". */
  method: string;
  url: string;
  /** The request's own headers, and the "ui-" headers that steer the response cache and are never sent. */
  headers?: HttpHeaders;
  params?: HttpParams;
  /** "response" asks for the model that was built from the answer; otherwise the body comes as the server sent it. */
  observe?: 'response';
  body?: unknown;
  responseType?: 'json' | 'text' | 'blob' | 'arraybuffer';
  /** True lets a change join an identical request, as reads do; false has a read or a deletion go by itself. */
  share?: boolean;
  /** Together with `observe`: the response itself instead of the model. */
  disableResponseMapping?: boolean;
  /** For the interceptors. */
  context?: HttpContext;
}
