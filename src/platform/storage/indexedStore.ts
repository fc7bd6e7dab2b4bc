/**
 * One object store in an IndexedDB database of its own. The function answers the result of the work's request
 * once the transaction is on the disk. It holds no connection between calls, and also runs in any worker.
 */
export function indexedStore(databaseName: string, storeName: string, options?: IDBObjectStoreParameters) {
  function open(): Promise<IDBDatabase> {
    return new Promise((resolve, reject) => {
      const request = indexedDB.open(databaseName, 1);
      request.onupgradeneeded = () => request.result.createObjectStore(storeName, options);
      request.onsuccess = () => resolve(request.result);
      request.onerror = () => reject(request.error);
    });
  }

  return async <T>(mode: IDBTransactionMode, work: (store: IDBObjectStore) => IDBRequest<T>): Promise<T> => {
    const database = await open();
    try {
      return await new Promise<T>((resolve, reject) => {
        const transaction = database.transaction(storeName, mode, { durability: "strict" });
        const request = work(transaction.objectStore(storeName));
        transaction.oncomplete = () => resolve(request.result);
        transaction.onabort = () => reject(transaction.error);
      });
    } finally {
      database.close();
    }
  };
}

/**
 * Whether a store may be touched without a proof of room. On a full disk, merely opening IndexedDB makes Chromium evict
 * all that it hasn't promised to keep.
 */
export const isDataKept = (): Promise<boolean> => navigator.storage.persisted().catch(() => false);
