// Which of many small files are worth being one.

/** A guest rather fetches so many bytes in vain than one more file. */
const FILE = 30_000;

/**
 * Joins those two that spare the most files for the fewest bytes fetched in vain, again and again.
 * @param files `{ name, bytes, needs }` of each file, `needs` being the names of those that have to run before it
 * @param visits `{ names, weight, rest }`: what is fetched together, how much a file less counts there, and its other bytes
 * @param limit how many bytes a visit may fetch
 */
export function groupFiles(files, visits, limit) {
  const groups = new Map(files.map(({ name, bytes }) => [name, { names: [name], bytes, needs: new Set() }]));
  for (const { name, needs } of files) for (const need of needs) groups.get(name).needs.add(groups.get(need));
  const fetched = visits.map(({ names, weight, rest }) => ({
    weight,
    groups: new Set([...names].map((name) => groups.get(name))),
    bytes: rest + bytesOf([...names].map((name) => groups.get(name))),
  }));
  const all = new Set(groups.values());
  for (let pair; (pair = cheapestPair([...all], fetched, limit));) join(...pair, all, fetched);
  return [...all].map(({ names }) => names);
}

const bytesOf = (groups) => groups.reduce((sum, { bytes }) => sum + bytes, 0);

function cheapestPair(all, visits, limit) {
  let found;
  let lowest = FILE;
  for (const one of all)
    for (const other of all) {
      if (other === one) break;
      const price = priceOf(one, other, visits, limit);
      if (price >= lowest || isBetween(one, other) || isBetween(other, one)) continue;
      lowest = price;
      found = [one, other];
    }
  return found;
}

/** The bytes fetched in vain for each file spared. */
function priceOf(one, other, visits, limit) {
  let spared = 0;
  let inVain = 0;
  for (const visit of visits) {
    const hasOne = visit.groups.has(one);
    const hasOther = visit.groups.has(other);
    if (hasOne && hasOther) spared += visit.weight;
    if (hasOne === hasOther) continue;
    const bytes = bytesOf(missing(visit, hasOne ? other : one));
    if (visit.bytes + bytes > limit) return Infinity;
    inVain += bytes * visit.weight;
  }
  return inVain / spared;
}

/** What a visit would have to fetch for this group. */
function missing(visit, group, found = new Set()) {
  if (visit.groups.has(group) || found.has(group)) return [];
  found.add(group);
  for (const need of group.needs) missing(visit, need, found);
  return [...found];
}

/** Whether something that the one needs needs the other: as one file they could run neither before it nor after it. */
function isBetween(one, other) {
  const seen = new Set([other]);
  const leadsThere = (group) => {
    if (seen.has(group)) return false;
    seen.add(group);
    return group.needs.has(other) || [...group.needs].some(leadsThere);
  };
  return [...one.needs].some(leadsThere);
}

function join(one, other, all, visits) {
  for (const visit of visits) {
    if (!visit.groups.has(one) && !visit.groups.has(other)) continue;
    for (const group of [...missing(visit, one), ...missing(visit, other)]) {
      if (visit.groups.has(group)) continue;
      visit.groups.add(group);
      visit.bytes += group.bytes;
    }
    visit.groups.delete(other);
  }
  all.delete(other);
  one.names.push(...other.names);
  one.bytes += other.bytes;
  for (const { needs } of [other, ...all]) if (needs.delete(other)) needs.add(one);
  for (const need of other.needs) one.needs.add(need);
  one.needs.delete(one);
}
