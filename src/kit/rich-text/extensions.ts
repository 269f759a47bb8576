import { Image } from "@tiptap/extension-image";
import { TableKit } from "@tiptap/extension-table";
import { TextAlign } from "@tiptap/extension-text-align";
import { TextStyleKit } from "@tiptap/extension-text-style";
import { Placeholder } from "@tiptap/extensions";
import { Node, type Extensions } from "@tiptap/react";
import { StarterKit } from "@tiptap/starter-kit";
import { drawEmbed, EMBED_LIMITS, readEmbed } from "../html/embed-frame";

const KEPT = ["src", "width", "height", "title"];

/** An embedded player. Another site's frame stays in the text as it was stored, but isn't loaded here. */
const Embed = Node.create({
  name: "embed",
  group: "inline",
  inline: true,
  atom: true,
  addAttributes: () => Object.fromEntries(KEPT.map((name) => [name, { default: null, parseHTML: () => null }])),
  parseHTML: () => [{ tag: "iframe", getAttrs: (frame) => readEmbed(frame) ?? false }],
  renderHTML: ({ HTMLAttributes }) => ["iframe", { ...HTMLAttributes, ...EMBED_LIMITS }],
  addNodeView:
    () =>
    ({ node: { attrs } }) => ({ dom: drawEmbed({ ...attrs, src: String(attrs.src) }) }),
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
