import { Injectable } from '@angular/core';
import { Capacitor, CapacitorCookies, CapacitorHttp, registerPlugin } from '@capacitor/core';
import { toBase64 } from '../util/base64';

export interface NativeRequest {
  url: string;
  /** In lower case. */
  method: string;
  params: Record<string, string>;
  headers: Record<string, string>;
  data: unknown;
}

export interface NativeAnswer {
  status: number;
  data: unknown;
  headers: Record<string, string>;
  url: string;
}

interface ClientCertificatePlugin {
  /**
   * `certificate` is a PKCS#12 file in Base64. The phone identifies itself with it to every host that requests a client
   * certificate. The file itself is never sent, because it contains the private key.
   */
  use(options: { certificate: string; password: string }): Promise<void>;
}

const certificates = registerPlugin<ClientCertificatePlugin>('ClientCertificate');

/** The phone's native HTTP client. In a browser, which handles cookies and certificates itself, it uses `fetch`. */
@Injectable({ providedIn: 'root' })
export class NativeHttp {
  private readonly hostHeaders = new Map<string, Record<string, string>>();

  async useClientCertificate(file: ArrayBuffer, password: string): Promise<void> {
    if (!Capacitor.isNativePlatform()) return;
    await certificates.use({ certificate: toBase64(new Uint8Array(file)), password });
  }

  /** Stores cookies given as "name=value; name=value". */
  async setCookies(url: string, text: string): Promise<void> {
    for (const cookie of text.split(';').filter((part) => part.includes('='))) {
      const at = cookie.indexOf('=');
      await CapacitorCookies.setCookie({ url, key: cookie.slice(0, at).trim(), value: cookie.slice(at + 1).trim() });
    }
  }

  /** Adds a header to all later requests to the host. */
  setHeader(host: string, name: string, value: string): void {
    this.hostHeaders.set(host, { ...this.hostHeaders.get(host), [name]: value });
  }

  /** Resolves for every status. Rejects only if there is no response. */
  send({ url, method, params, headers, data }: NativeRequest): Promise<NativeAnswer> {
    const all = { ...headers, ...this.hostHeaders.get(new URL(url).host) };
    if (method === 'get' || method === 'head') return CapacitorHttp.request({ url, method, params, headers: all });
    const typed = Object.keys(all).some((name) => name.toLowerCase() === 'content-type');
    if (!typed) all['Content-Type'] = 'application/json';
    return CapacitorHttp.request({ url, method, params, headers: all, data });
  }
}
