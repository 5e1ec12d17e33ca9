export const PROJECTS = ['web', 'phone', 'kiosk'] as const;
export type Project = (typeof PROJECTS)[number];

/** Port of the project's platform server. Chromium maps localhost:3000 to it. */
export const platformPort = (project: string) =>
  Number(process.env['PORT'] ?? 3000) + PROJECTS.indexOf(project as Project);

/** Port of the simulated receipt printer. Chromium maps localhost:7000 to it. */
export const printerPort = (project: string) => platformPort(project) + PROJECTS.length;

export const NOON = '2026-12-22T17:00:00.000Z';

export interface PlacedOrder {
  id: string;
  basketid: string;
  vendorid: number;
  total: number;
  status: string;
  submissions: number;
  /** How often the restaurant was notified of the guest's arrival. */
  arrivals: number;
}

export async function ask<T>(project: string, path: string): Promise<T> {
  const answer = await fetch(`http://localhost:${platformPort(project)}${path}`);
  return (await answer.json()) as T;
}

export const placedOrders = (project: string) => ask<PlacedOrder[]>(project, '/demo/orders');
