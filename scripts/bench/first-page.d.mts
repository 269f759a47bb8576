/*
 * Types for the measurement of what a first visit downloads.
 */
import type { Browser } from "playwright-core";

export interface FirstPage {
  gzippedBytes: number;
  /**
   * Sums by kind of file; a kind that was not fetched has no key.
   */
  byKind: Record<string, number>;
  files: { kind: string; path: string; text: string; gzippedBytes: number }[];
}

export const FIRST_PAGE_LIMIT: number;
export const DESK_LIMIT: number;
export function loadFirstPage(browser: Browser, url: string, locale?: string): Promise<FirstPage>;
