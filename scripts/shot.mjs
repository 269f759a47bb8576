// `npm run shot -- /event/101/tickets /brand/10/events`: pictures of pages, and what went wrong in them.
//
//   --as ROLE         a name from the local API's USERS, or "visitor"; the owner when left out
//   --width 1440,380  the widths of the window
//   --language de     a language's code; "xx" stretches the English texts and puts them in brackets
//   --out FOLDER      where the pictures go; shots/ when left out
import { parseArgs } from "node:util";
import { preview } from "./preview.mjs";

const { values, positionals: addresses } = parseArgs({
  allowPositionals: true,
  options: {
    as: { type: "string" },
    width: { type: "string", default: "1440,380" },
    language: { type: "string" },
    out: { type: "string" },
  },
});

const nameOf = (address) => address.replaceAll(/\W+/g, "-").replaceAll(/^-|-$/g, "") || "home";

await preview(
  async ({ open, shot }) => {
    for (const address of addresses.length ? addresses : ["/"])
      for (const width of values.width.split(",").map(Number)) {
        const page = await open(address, { as: values.as, width, language: values.language });
        await shot(page, nameOf(address));
        await page.context().close();
      }
  },
  { out: values.out },
);
