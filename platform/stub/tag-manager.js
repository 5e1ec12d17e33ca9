/* Simulates the tag manager. Events stay in `dataLayer` for tests. Nothing is sent. */
(() => {
  const id = new URL(document.currentScript.src).searchParams.get('id');
  window.dataLayer ??= [];
  setTimeout(() => {
    window.google_tag_manager = { ...window.google_tag_manager, [id]: {} };
    window.dataLayer.push({ event: 'gtm.load' });
  }, 300);
})();
