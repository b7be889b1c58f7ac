// Runs before each file of browser tests. They follow each other in one browser profile, in any order, and none may find
// what another has left.
localStorage.clear();
sessionStorage.clear();
const databases = await indexedDB.databases();
await Promise.all(databases.map(({ name = "" }) => deleteDatabase(name)));

function deleteDatabase(name: string): Promise<unknown> {
  return new Promise((resolve) => {
    const request = indexedDB.deleteDatabase(name);
    request.onsuccess = resolve;
    request.onerror = resolve;
    // A page that a test has left open goes on by itself.
    request.onblocked = resolve;
  });
}

export {};
