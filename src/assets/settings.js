// The addresses of the services and pages that this installation uses. All three pages read this file as they
// start, so it can be changed after the build. The names are those of src/shared/addresses.ts.
window.VARNOKIT_ADDRESSES = {
  // saves: 'https://saves.example/api.php',
};
