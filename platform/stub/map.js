/* Loads the free map library under the name that the app uses. Its worker is in the same folder. */
(() => {
  const folder = new URL('.', document.currentScript.src);
  const load = async () => {
    const library = await import(new URL('maplibre/maplibre-gl.mjs', folder));
    // A page can only start a worker of its own origin, but this worker can import from another one.
    const worker = `import ${JSON.stringify(new URL('maplibre/maplibre-gl-worker.mjs', folder).href)};`;
    library.setWorkerUrl(URL.createObjectURL(new Blob([worker], { type: 'text/javascript' })));
    window.mapboxgl = { ...library, accessToken: '' };
  };
  load().catch((error) => console.error('The map library did not load.', error));
})();
