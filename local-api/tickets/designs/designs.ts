/*
 * Keeps the ticket designs of brands and decides which one applies to a ticket type. A design row
 * holds a whole document, and a separate table links a user, written as a path such as event/102,
 * to a design's id. designOf goes through the users from the narrowest to the widest and takes the
 * first design that fits. The starters are ready-made documents, built anew for a brand at each
 * call.
 */
import type { BlockData, BlockType, TicketDesignDocument } from "../../../src/tickets/designs/design-document.ts";
import { guidelinesOf } from "../../brands/guidelines.ts";
import { table } from "../../table.ts";
import { toApiTime } from "../../times.ts";
import type { EventRow, World } from "../../world.ts";
import { ticketTypes, type TicketTypeRow } from "../inventory.ts";

/** A stored block may leave out any of its fields. */
export type Block = { [Type in BlockType]: { id: string; type: Type; data: Partial<BlockData[Type]> } }[BlockType];

export interface Design {
  settings?: Partial<TicketDesignDocument["settings"]>;
  blocks: Block[];
  layers?: TicketDesignDocument["layers"];
}

export interface DesignRow {
  id: string;
  brandId: string;
  name: string;
  document: Design;
  updatedAt: string;
  updatedBy: string;
  version: number;
}

/** In the brand's main colour, where its guidelines name one. */
export function startersOf(world: World, brandId: string) {
  // The colour is written into the blocks as text, so a document already stored keeps it when the
  // guidelines change.
  const colour = guidelinesOf(world, brandId).colors.find(({ role }) => role === "primary")?.hex ?? "#2b3a8c";
  // The type doubles as the block's id, so ids stay unique as long as a starter uses each type
  // once.
  const block = <Type extends BlockType>(type: Type, data: Partial<BlockData[Type]> = {}) =>
    ({ id: type, type, data }) as Block;
  const title = world.brands.find(brandId)?.displayName;
  const welcome = block("text", {
    html: "<p>Hello {{first_name}}, show this ticket at the door, printed or on your phone.</p>",
  });
  // The key comes from the name, Clean giving clean, so renaming a starter also changes the key by
  // which it is asked for.
  const starter = (name: string, description: string, blocks: Block[], settings: Design["settings"] = {}) => ({
    key: name.toLowerCase(),
    name,
    description,
    document: { settings, blocks, layers: [] },
  });
  return [
    starter("Clean", "Your logo and the ticket.", [block("header", { title }), block("ticket"), welcome]),
    starter("Bold", "A band in your colour.", [
      block("header", {
        title,
        subtitle: "{{event_name}}",
        layout: "center",
        backgroundColor: colour,
        textColor: "#ffffff",
      }),
      block("ticket", { borderColor: colour }),
      block("heading", { text: "Before you come", color: colour }),
      welcome,
    ]),
    starter(
      "Classic",
      "Serif letters on warm paper.",
      [
        block("header", { title, layout: "center" }),
        block("line", { style: "dashed", color: "#a8977a" }),
        block("ticket", { codePosition: "left", stubColor: "#f0e6d2" }),
        welcome,
      ],
      { fontFamily: "times", headingFontFamily: "timesItalic", backgroundColor: "#faf5ec" },
    ),
    starter("Sponsored", "With the event's sponsors.", [
      block("header", { title }),
      block("ticket"),
      welcome,
      block("line"),
      block("sponsors", { title: "With thanks to", showNames: true }),
    ]),
  ];
}

/**
 * The seeded design copies the second starter, Bold, so the order of the starters matters here.
 */
export const designs = table<DesignRow>((world) => [
  {
    id: "1",
    brandId: "10",
    name: "House style",
    document: startersOf(world, "10")[1]!.document,
    updatedAt: toApiTime(world.startedAt),
    updatedBy: "Tobias Okafor",
    version: 1,
  },
]);

/** Who uses which design, under `brand/10`, `event/102` or `type/201`. */
export const designChoices = table<{ id: string; designId: string }>(() => [{ id: "event/102", designId: "1" }]);

export const chosenFor = (world: World, user: string): DesignRow | undefined =>
  designs(world).find(designChoices(world).find(user)?.designId);

/** The slots of a group share one design. */
export const userOfType = ({ id, slotGroupId }: TicketTypeRow): string =>
  slotGroupId ? `slots/${slotGroupId}` : `type/${id}`;

/** The design of a type, else of its event, else the brand's default. Without any, tickets are the standard ones. */
export function designOf(world: World, event: EventRow, typeId?: string): DesignRow | undefined {
  const type = ticketTypes(world).find(typeId);
  const users = [type ? userOfType(type) : "", `event/${event.id}`, `brand/${event.ownerId}`];
  // A design of another brand is passed over just like an absent one. If the type's design has
  // been deleted, the event's is next, then the brand's default; with none of them the result is
  // undefined.
  return users.map((user) => chosenFor(world, user)).find((design) => design?.brandId === event.ownerId);
}
