/**
 * Keeps values in local storage as JSON, each under one key joined from its parts, so reading and
 * deleting need the same parts in the same order.
 */
type KeyPart = string | number | boolean | null | undefined;

/** Values in the page's local storage, as JSON, under keys made of parts. */
export class LocalStore {
  static createKey(...parts: KeyPart[]): string {
    // Empty parts count as words: ("tab", 7, null) gives "tab7null".
    return parts.map(String).join("");
  }
  static stringifyValue(value: unknown): string {
    return JSON.stringify(value);
  }
  static parseValue(text: string): unknown {
    try {
      return JSON.parse(text);
    } catch {
      // Text that isn't JSON comes back as it is.
      return text;
    }
  }
  static set(value: unknown, ...parts: KeyPart[]): void {
    localStorage.setItem(this.createKey(...parts), this.stringifyValue(value));
  }
  static setIfExist(value: unknown, ...parts: KeyPart[]): void {
    // Every falsy value deletes the entry, so 0, `false` and "" aren't stored here.
    if (value) this.set(value, ...parts);
    else this.delete(...parts);
  }
  static get(...parts: KeyPart[]): unknown {
    const text = localStorage.getItem(this.createKey(...parts));
    return text === null ? null : this.parseValue(text);
  }
  static has(...parts: KeyPart[]): boolean {
    // A stored JSON `null` counts as absent too.
    return this.get(...parts) !== null;
  }
  static delete(...parts: KeyPart[]): void {
    localStorage.removeItem(this.createKey(...parts));
  }
}
