/* Simulates Firebase's remote configuration. Open the app with ?zips=45402, ?forced=99 or ?optional=99 to change it. */
export const getRemoteConfig = () => ({ settings: {}, values: {} });

export async function fetchAndActivate(config) {
  // With a simulated clock, the browser doesn't know the first URL.
  const first = performance.getEntriesByType('navigation')[0]?.name ?? location.href;
  const answer = await fetch(new URL(`remote-config.json${new URL(first).search}`, import.meta.url));
  config.values = await answer.json();
  return true;
}

export const getValue = ({ values }, key) => ({ asString: () => values[key] ?? '' });
