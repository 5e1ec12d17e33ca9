import { availableParallelism } from 'node:os';

// Not UTC, in which a wrong use of the device's time zone has no effect.
process.env['TZ'] ??= 'America/Los_Angeles';

/**
 * Each test file runs in a context of its own, so that unfinished work doesn't affect the next one. With a single worker,
 * Vitest 4 would run all files in the same context: https://github.com/vitest-dev/vitest/pull/10743. Workers with much
 * memory are replaced, otherwise all together would need 11 GB. The time limits are long, because everything takes longer
 * on a busy machine.
 */
export default {
  test: {
    pool: 'vmThreads',
    maxWorkers: Math.max(availableParallelism() - 1, 2),
    vmMemoryLimit: '600MB',
    testTimeout: 30_000,
    hookTimeout: 60_000,
  },
};
