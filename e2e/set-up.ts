import { ask, NOON, PROJECTS } from './platform';

/** Starts each run at noon in Ohio, and prevents suggestions over the bag. */
export default async function setUp() {
  for (const project of PROJECTS) {
    await ask(project, '/demo/reset');
    await ask(project, `/demo/clock?now=${NOON}`);
    const nothing = encodeURIComponent(JSON.stringify({ suggestedProducts: [] }));
    await ask(project, `/demo/next?on=/disruptive-cross-sell&status=200&times=0&body=${nothing}`);
  }
}
