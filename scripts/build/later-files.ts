import type { Plugin, Rolldown } from "vite";

/** What a script names to be fetched together with a part that it loads later leaves out the files that it stands on itself. */
export function laterFiles(): Plugin {
  let bundle: Rolldown.OutputBundle = {};
  const known = new Map<string, Set<string>>();
  function standsOn(file: string, found = new Set<string>()): Set<string> {
    const chunk = bundle[file];
    if (chunk?.type !== "chunk" || found.has(file)) return found;
    found.add(file);
    for (const name of chunk.imports) standsOn(name, found);
    return found;
  }
  return {
    name: "later-files",
    apply: "build",
    config: () => ({
      build: {
        modulePreload: {
          resolveDependencies(_file, needed, { hostId, hostType }) {
            if (hostType === "html") return needed;
            if (!known.has(hostId)) known.set(hostId, standsOn(hostId));
            // In one order everywhere, which packs best.
            return needed.filter((file) => !known.get(hostId)!.has(file)).toSorted();
          },
        },
      },
    }),
    generateBundle: {
      order: "pre",
      handler(_options, files) {
        bundle = files;
      },
    },
  };
}
