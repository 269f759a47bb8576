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
          resolveDependencies(file, needed, { hostId, hostType }) {
            if (hostType === "html") return needed;
            if (!known.has(hostId)) known.set(hostId, standsOn(hostId));
            // In one order everywhere, which packs best.
            const others = needed.filter((name) => !known.get(hostId)!.has(name)).toSorted();
            // The script asks for the part itself at the same moment, unless that waits for a style sheet.
            return others.some((name) => name.endsWith(".css")) ? others : others.filter((name) => name !== file);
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
