import type { Plugin } from "vite";

const PURE = "/* @__PURE__ */ ";
const ROUTER = /react-router.*chunk-\w+\.mjs$/;
const CURVES = /d3-shape\.mjs$/;

/** How each of these is written, which hides from the build that no page uses much of it. */
const CHANGES: [file: RegExp, pattern: RegExp, replacement: string][] = [
  // Names for developers.
  [ROUTER, /^\w+\.displayName = .*$/gm, ""],
  [ROUTER, /(?<== )(?=React\d*\.forwardRef\()/g, PURE],
  // Links that fetch ahead from the router's own kind of server.
  [ROUTER, /return shouldPrefetch && .* : link;/, "return link;"],
  [CURVES, /(?<== )(?=\(function custom|curveRadial\()/g, PURE],
  [
    CURVES,
    /^function ([A-Z]\w+)\([^)]*\) \{[^}]*\}\n\n\1\.prototype = .*?^\};/gms,
    `var $1 = ${PURE}(() => { $& return $1; })();`,
  ],
];

/** Of these libraries, pages load what they use. A change that an update has made idle stops the build. */
export function plainLibraries(): Plugin {
  const idle = new Set(CHANGES);
  return {
    name: "plain-libraries",
    apply: "build",
    transform: {
      filter: { id: [ROUTER, CURVES] },
      handler(code, id) {
        let plain = code;
        for (const change of CHANGES) {
          const [file, pattern, replacement] = change;
          if (!file.test(id) || plain.search(pattern) < 0) continue;
          plain = plain.replace(pattern, replacement);
          idle.delete(change);
        }
        return { code: plain, map: null };
      },
    },
    buildEnd(failure) {
      if (!failure) for (const [file, pattern] of idle) this.error(`${pattern} finds nothing in ${file}`);
    },
  };
}
