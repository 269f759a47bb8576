import { existsSync } from "node:fs";
import { dirname, resolve } from "node:path";
import type { Plugin } from "vitest/config";

const IMPORTED = /(?:from |import ?\(?)"((?:\.|@\/)[^"]+)"/g;
const SOURCES = `${resolve("src")}/`;

/** The tests' cache knows a module by its text. This adds what else its code depends on. */
export const testCache = (): Plugin => ({
  name: "test-cache",
  configureVitest({ experimental_defineCacheKeyGenerator: addToKey }) {
    addToKey(({ id, sourceCode }) => {
      // All files of a folder. The cache overlooks the call where a type stands in it.
      if (sourceCode.includes("import.meta.glob")) return false;
      // Whether "./Form" is a .ts or a .tsx file.
      const paths = [...sourceCode.matchAll(IMPORTED)].map(([, name = ""]) => name.replace(/^@\//, SOURCES));
      return paths.map((path) => Number(existsSync(`${resolve(dirname(id), path)}.tsx`))).join("");
    });
  },
});
