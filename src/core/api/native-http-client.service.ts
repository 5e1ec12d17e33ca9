import { HttpErrorResponse, HttpHeaders, HttpRequest, HttpResponse } from '@angular/common/http';
import { Injectable, inject } from '@angular/core';
import { CrashReporter } from '../native/crash-reporter.adapter';
import { NativeAnswer, NativeHttp } from '../native/native-http.adapter';
import { CoreEnvironment } from '../settings/core-environment';
import { Logger } from '../util/logger.service';
import { noAnswer } from '../util/within';
import { apiAddress, isApiHost } from './api-address';
import { storedClearance } from './native-clearance';

/** Sends requests with the phone's native client. The platform also gets the clearance of the bot protection. */
@Injectable({ providedIn: 'root' })
export class NativeHttpClient {
  private readonly http = inject(NativeHttp);
  private readonly crashes = inject(CrashReporter);
  private readonly logger = new Logger('NativeHttpClient');
  private ready?: Promise<void>;

  async send(request: HttpRequest<unknown>): Promise<HttpResponse<unknown>> {
    const headers = await this.addClearance(request);
    await (this.ready ??= this.setUp());
    const answer = await this.sendRequest(request, headers);
    const { status, url } = answer;
    const body = parsed(answer.data);
    const init = { status, url, headers: new HttpHeaders(answer.headers) };
    if (status < 200 || status > 299) throw new HttpErrorResponse({ ...init, error: body });
    return new HttpResponse({ ...init, body });
  }

  /** If there is no response, fails like a browser. The client's own message is only for the log. */
  private async sendRequest(
    { url, method, params, body }: HttpRequest<unknown>,
    headers: HttpHeaders,
  ): Promise<NativeAnswer> {
    try {
      return await this.http.send({
        url,
        method: method.toLowerCase(),
        params: firstValues(params),
        headers: firstValues(headers),
        data: body ?? {},
      });
    } catch (failure) {
      throw noAnswer({ url, statusText: String(failure) });
    }
  }

  /** Adds the clearance to requests to the platform. No other host may get it. */
  private async addClearance({ url, headers }: HttpRequest<unknown>): Promise<HttpHeaders> {
    if (!isApiHost(url)) return headers;
    const { cookie, userAgent, extraHeaders } = storedClearance();
    const { host, origin } = apiAddress();
    if (cookie) await this.http.setCookies(`${origin}/`, cookie);
    if (userAgent) this.http.setHeader(host, 'User-Agent', userAgent);
    const extras = parsed(extraHeaders);
    if (typeof extras !== 'object' || !extras) return headers;
    return Object.entries(extras).reduce((all, [name, value]) => all.set(name, String(value)), headers);
  }

  /** Sets the app's certificate for the platform, if any. If the client refuses it, the next request tries again. */
  private async setUp(): Promise<void> {
    const { cfpd } = CoreEnvironment;
    if (!cfpd) return;
    try {
      const file = await loadCertificate();
      if (file) await this.http.useClientCertificate(file, [...atob(cfpd)].reverse().join(''));
    } catch (error) {
      this.ready = undefined;
      this.logger.error("The app's certificate could not be used", error);
      void this.crashes.report(error);
    }
  }
}

async function loadCertificate(): Promise<ArrayBuffer | undefined> {
  try {
    const file = await fetch('/cert/cert.pfx');
    return file.ok ? await file.arrayBuffer() : undefined;
  } catch {
    return undefined;
  }
}

function firstValues(values: { keys(): string[]; get(name: string): string | null }): Record<string, string> {
  return Object.fromEntries(values.keys().map((name) => [name, values.get(name) ?? '']));
}

function parsed(data: unknown): unknown {
  if (typeof data !== 'string') return data;
  try {
    return JSON.parse(data);
  } catch {
    return data;
  }
}
