declare global {
  interface Document {
    /** Newer browsers have it. */
    ariaNotify?: (text: string) => void;
  }
}

/** Tells screen readers what has just come up on the screen. A copy of it by `announce` would be read twice. */
export const readOut = (text: string): void => document.ariaNotify?.(text);
