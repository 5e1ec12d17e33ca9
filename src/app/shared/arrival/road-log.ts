/** Writes a line on the page, newest first, because there is no console during tests on the road. */
export function showOnPage(line: string): void {
  const id = 'road-log';
  let log = document.getElementById(id) as HTMLTextAreaElement | null;
  if (!log) {
    log = Object.assign(document.createElement('textarea'), { id, readOnly: true, ariaLabel: 'Log', rows: 8 });
    log.value = 'log started...';
    log.style.cssText = 'position: fixed; inset: auto 0 0; z-index: 99999';
    document.body.append(log);
  }
  log.value = `${line}\n${log.value}`;
}
