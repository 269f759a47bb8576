import { tabStorage } from "@/kit/browser/stored";

/** A token that this tab holds through reloads, and for the page view even where storage is refused. */
export function tabToken(key: string) {
  let inMemory = "";
  return {
    read: (): string => inMemory || (tabStorage.read(key) ?? ""),
    /** The empty text forgets it. */
    keep(token: string): void {
      inMemory = token;
      if (token) tabStorage.write(key, token);
      else tabStorage.remove(key);
    },
  };
}
