/**
 * Types for install.mjs: the finders return an empty string for none, while installChromium
 * throws.
 */
export function findChromium(): string;
export function findHeadlessShell(): string;
export function installChromium(): string;
