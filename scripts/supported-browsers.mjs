// What the oldest browsers of .browserslistrc support. Loads packages only when needed, because a script may install them
// first.

/** Returns the oldest version of each browser, by the name in .browserslistrc. */
async function oldestVersions() {
  const { default: browserslist } = await import('browserslist');
  const oldest = {};
  for (const browser of browserslist()) {
    // For example "ios_saf 16.6-16.7".
    const [name, version] = browser.split(/[ -]/);
    oldest[name] = Math.min(oldest[name] ?? Infinity, version);
  }
  return oldest;
}

/** Returns the oldest browsers for esbuild, for example "safari16.4". */
export async function buildTargets() {
  return Object.entries(await oldestVersions()).map(([name, version]) => name.replace('ios_saf', 'ios') + version);
}

/**
 * Returns the functions, classes and properties that one of the oldest browsers lacks, or that `only` one of them lacks.
 * For example "URL.canParse" and "Element.prototype.checkVisibility". The members of a class come before the class.
 */
export async function missingFeatures(only) {
  const { default: data } = await import('@mdn/browser-compat-data/forLegacyNode');
  const browsers = Object.entries(await oldestVersions()).filter(([name]) => !only || name === only);
  const isMissing = ({ __compat }) =>
    !!__compat && !browsers.every((browser) => isSupported(__compat.support, browser));
  const { Intl, ...builtins } = data.javascript.builtins;
  const ofIntl = Object.entries(Intl).map(([name, content]) => [`Intl.${name}`, content]);
  return [...Object.entries({ ...data.api, ...builtins }), ...ofIntl].flatMap(([owner, content]) => [
    ...Object.keys(content).flatMap((member) => (isMissing(content[member]) ? pathsOf(owner, member) : [])),
    ...(isMissing(content) ? [owner] : []),
  ]);
}

function isSupported(support, [browser, version]) {
  const statements = [support[browser.replace('ios_saf', 'safari_ios')]].flat();
  return statements.some(
    ({ version_added: added, version_removed: removed, flags, prefix, alternative_name: otherName }) =>
      parseFloat(`${added}`.replace('≤', '')) <= version &&
      !(parseFloat(removed) <= version) &&
      !(flags ?? prefix ?? otherName),
  );
}

/** The data marks the static members of the browsers' classes, but not those of the language's. */
function pathsOf(owner, member) {
  const name = member.replace('_static', '');
  if (name !== member) return [`${owner}.${name}`];
  return [`${owner}.prototype.${name}`, owner === 'Window' ? name : `${owner}.${name}`];
}
