import { Image } from "@tiptap/extension-image";
import { TableKit } from "@tiptap/extension-table";
import { TextAlign } from "@tiptap/extension-text-align";
import { TextStyleKit } from "@tiptap/extension-text-style";
import { Placeholder } from "@tiptap/extensions";
import { Node, type Extensions } from "@tiptap/react";
import { StarterKit } from "@tiptap/starter-kit";
import { toSecureWebAddress } from "../values/web-address";

const KEPT = ["src", "width", "height", "title", "allow", "allowfullscreen", "frameborder", "style"];

/** An embedded player. Only another site's secure page may be one: anything else could run code as the dashboard. */
const Embed = Node.create({
  name: "embed",
  group: "inline",
  inline: true,
  atom: true,
  addAttributes: () => Object.fromEntries(KEPT.map((name) => [name, { default: null }])),
  parseHTML: () => [
    {
      tag: "iframe",
      getAttrs(frame) {
        const address = toSecureWebAddress((frame.getAttribute("src") ?? "").replace(/^\/\//, "https://"));
        return address !== null && new URL(address).origin !== location.origin && null;
      },
    },
  ],
  renderHTML: ({ HTMLAttributes }) => ["iframe", HTMLAttributes],
});

/** Tables, colours and type sizes have no buttons, but stored and pasted texts keep theirs. */
export const editorExtensions = (placeholder: string): Extensions => [
  StarterKit.configure({ link: { openOnClick: false, defaultProtocol: "https" }, trailingNode: false }),
  TextAlign.configure({ types: ["heading", "paragraph"] }),
  TextStyleKit,
  TableKit,
  Image.configure({ inline: true, allowBase64: true }),
  Embed,
  Placeholder.configure({ placeholder }),
];
