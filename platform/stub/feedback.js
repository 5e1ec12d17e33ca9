/* Simulates the survey: only writes its parameters to the console. */
setTimeout(() => {
  console.info('feedback', window.smgETrackParams?.subscriptionId, window.smgConfigData);
}, 1000);
