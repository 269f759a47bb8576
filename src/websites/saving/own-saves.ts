interface Versioned {
  id: string;
  lockVersion: number | null;
}

/**
 * One record can be saved from two places of the editor, such as a section on the canvas and in its form. The form's
 * version is then behind by one's own save, which is no conflict.
 */
export function trackOwnSaves() {
  const steps = new Map<string, number>();
  return {
    /** Remembers that one's own save has led the record from this version to the answer's. */
    note(before: number | null | undefined, { id, lockVersion }: Versioned): void {
      if (typeof before === "number" && lockVersion !== null && lockVersion > before)
        steps.set(`${id}:${before}`, lockVersion);
    },
    /** The version that one's own saves have made of this one. */
    after(id: string, version: number | null): number | null {
      let last = version;
      for (let next = steps.get(`${id}:${last}`); next !== undefined; next = steps.get(`${id}:${last}`)) last = next;
      return last;
    },
  };
}
