/**
 * Each test file runs in a context of its own, so that unfinished work doesn't affect the next one. The limits are
 * long, because everything takes longer on a busy machine.
 */
export default { test: { pool: 'vmThreads', testTimeout: 30_000, hookTimeout: 60_000 } };
