/**
 * Each test file has a world of its own: nothing that one leaves running reaches the next. On a busy machine everything takes
 * longer, so the limit is wide: what never comes is still found.
 */
export default { test: { pool: 'vmThreads', testTimeout: 30_000, hookTimeout: 60_000 } };
