import type { Plugin } from "vite";

const PURE = "/* @__PURE__ */ ";

/** How each of these is written, which hides from the build that no page uses much of it. */
const LIBRARIES: { file: RegExp; change: (code: string) => string }[] = [
  {
    file: /react-router.*chunk-\w+\.mjs$/,
    change: (code) =>
      code
        // Names for developers.
        .replaceAll(/^\w+\.displayName = .*$/gm, "")
        .replaceAll(/(?<== )(?=React\d*\.forwardRef\()/g, PURE)
        // Links that fetch ahead from the router's own kind of server.
        .replace(/return shouldPrefetch && .* : link;/, "return link;"),
  },
  {
    file: /d3-shape\.mjs$/,
    change: (code) =>
      code
        .replaceAll(/(?<== )(?=\(function custom|curveRadial\()/g, PURE)
        .replaceAll(
          /^function ([A-Z]\w+)\([^)]*\) \{[^}]*\}\n\n\1\.prototype = .*?^\};/gms,
          (kind, name) => `var ${name} = ${PURE}(() => { ${kind} return ${name}; })();`,
        ),
  },
];

/** Of these libraries, pages load what they use. */
export const plainLibraries = (): Plugin => ({
  name: "plain-libraries",
  apply: "build",
  transform: {
    filter: { id: LIBRARIES.map(({ file }) => file) },
    handler: (code, id) => ({ code: LIBRARIES.find(({ file }) => file.test(id))!.change(code), map: null }),
  },
});
