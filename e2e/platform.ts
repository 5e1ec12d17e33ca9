export const PROJECTS = ['web', 'phone', 'kiosk'] as const;
export type Project = (typeof PROJECTS)[number];

/** The platform server of this run: the browser calls it localhost:3000, the test asks it directly. */
export const platformPort = (project: string) =>
  Number(process.env['PORT'] ?? 3000) + PROJECTS.indexOf(project as Project);

/** Its printer, which the kiosk calls localhost:7000. */
export const printerPort = (project: string) => platformPort(project) + PROJECTS.length;

export const NOON = '2026-12-22T17:00:00.000Z';

export interface PlacedOrder {
  id: string;
  basketid: string;
  vendorid: number;
  total: number;
  status: string;
  submissions: number;
  /** How often the restaurant was told that the guest is there. */
  arrivals: number;
}

export async function ask<T>(project: string, path: string): Promise<T> {
  const answer = await fetch(`http://localhost:${platformPort(project)}${path}`);
  return (await answer.json()) as T;
}

export const placedOrders = (project: string) => ask<PlacedOrder[]>(project, '/demo/orders');
