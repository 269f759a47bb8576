export type StoragePlace = Pick<Storage, "getItem" | "setItem" | "removeItem">;

/** A storage may be full, or refused by the browser altogether: nothing throws, and what isn't kept lasts as long as the page. */
export function guardedStorage(place: () => StoragePlace) {
  const unkept = new Map<string, string>();
  function read(key: string): string | null {
    try {
      return unkept.get(key) ?? place().getItem(key);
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
    write(key: string, text: string): boolean {
      const isKept = attempt(() => place().setItem(key, text));
      if (isKept) unkept.delete(key);
      else unkept.set(key, text);
      return isKept;
    },
    remove(key: string): void {
      unkept.delete(key);
      attempt(() => place().removeItem(key));
    },
  };
}

export const tabStorage = guardedStorage(() => sessionStorage);
export const browserStorage = guardedStorage(() => localStorage);
