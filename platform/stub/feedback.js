/* Stands in for the survey: tells on the console what it would have been given, and shows nothing. */
setTimeout(() => {
  console.info('feedback', window.smgETrackParams?.subscriptionId, window.smgConfigData);
}, 1000);
