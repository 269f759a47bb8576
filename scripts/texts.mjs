// `npm run texts`: what the other languages lack, and which of their texts are wrong.
//
//   -- de events eventOps     the texts that German lacks there, as lines to translate: catalogue:key = text
//   -- de --known             first takes what German says elsewhere for the same English
//   -- de --put FILE          takes such lines with the translations
//   -- de --term WORD         the places where German or its English has a word
//   -- --reworded             once English texts have changed: takes out their translations, until they are made anew.
//                             It compares with main, or on main with the commit before; name another to go back further
//      --keep CATALOGUE:KEY   leaves the translations of a text whose mere spelling has changed
import { mkdirSync } from "node:fs";
import { resolve } from "node:path";
import { pathToFileURL } from "node:url";
import { installPackages } from "./install.mjs";

installPackages();
const { bundleForNode } = await import("./build-server.mjs");
const folder = resolve("node_modules/.cache/texts");
mkdirSync(folder, { recursive: true });
await bundleForNode({ texts: "scripts/texts/commands.ts" }, folder);
const { run } = await import(pathToFileURL(`${folder}/texts.mjs`).href);
run(process.argv.slice(2));
