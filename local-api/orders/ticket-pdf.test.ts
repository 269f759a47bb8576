import { extractText } from "unpdf";
import { expect, test } from "vitest";
import { salesOf } from "../sales/ledger.ts";
import { signIn } from "../test-client.ts";
import { drawTickets } from "./ticket-pdf.ts";

test.each([undefined, { blocks: [{ id: "ticket", type: "ticket" as const, data: {} }] }])(
  "a Japanese event and its guests have their names on a ticket with the design %o",
  async (design) => {
    const { world } = signIn();
    const event = { ...world.events.find("101")!, displayName: "冬のビール祭り" };
    const [ticket] = salesOf(world, "101").orders[0]!.tickets;
    const holder = { ...ticket!.holder, firstName: "ゆき", lastName: "田中" };
    const { text } = await extractText(await drawTickets(world, event, [{ ...ticket!, holder }], () => design), {
      mergePages: true,
    });
    expect(text).toContain("冬のビール祭り");
    expect(text).toContain("ゆき 田中");
  },
);
