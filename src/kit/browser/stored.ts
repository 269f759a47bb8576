export type StoragePlace = Pick<Storage, "getItem" | "setItem" | "removeItem">;

/** A storage may be full, or refused by the browser altogether: what can't be read counts as absent, and nothing throws. */
export function guardedStorage(place: () => StoragePlace) {
  function read(key: string): string | null {
    try {
      return place().getItem(key);
    } catch {
      return null;
    }
  }
  function attempt(change: () => void): boolean {
    try {
      change();
      return true;
    } catch {
      return false;
    }
  }
  return {
    read,
    readJson(key: string): unknown {
      try {
        return JSON.parse(read(key) ?? "null");
      } catch {
        return null;
      }
    },
    /** Whether the text was kept. */
    write: (key: string, text: string): boolean => attempt(() => place().setItem(key, text)),
    remove: (key: string): void => void attempt(() => place().removeItem(key)),
  };
}

export const tabStorage = guardedStorage(() => sessionStorage);
export const browserStorage = guardedStorage(() => localStorage);
