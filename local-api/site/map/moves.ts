/*
 * Lists the requests of traders for another pitch and lets the event team approve or decline them.
 * An approval surveys the event's map, tests the chosen pitch against the rules, then answers the
 * request and moves the trader. Both decisions go through one helper, which refuses a request that
 * is no longer open and may write to the trader.
 */
import { Refusal } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { sendEventEmail } from "../../workspace/email-look.ts";
import { addCollection, amend } from "../../workspace/collection.ts";
import { mapPlaces, pitchOf } from "../map-places.ts";
import { takePitch, traders, type TraderRow } from "../traders.ts";
import { moves, type MoveRow } from "./move-requests.ts";
import { namesOf, surveyOf } from "./pitch-check.ts";

export function addMoveRoutes(api: Api): void {
  const { world } = api;
  const { addAction } = addCollection<MoveRow>(api, {
    path: "site-plan/moves",
    kind: "site_map_move",
    only: ["list"],
    table: moves,
    also(_, { sales_vendor_id }) {
      const trader = traders(world).find(sales_vendor_id);
      return { trader_name: trader?.business_name, pitch_name: trader && pitchOf(world, trader)?.name };
    },
  });

  // Gives back the changed fields and doesn't store them itself. An empty note becomes null, and
  // mail goes out only where the trader has an address and the sender set notify.
  function answer(move: MoveRow, status: string, sent: Record<string, unknown>, text: string): Partial<MoveRow> {
    if (move.status !== "open") throw new Refusal(409, "This request has been answered", { code: "version_conflict" });
    const to = traders(world).find(move.sales_vendor_id)?.email;
    const note = sent.note ? String(sent.note) : null;
    if (to && sent.notify)
      sendEventEmail(world, move.eventId, {
        to,
        subject: "Your pitch",
        text: [text, note].filter(Boolean).join("\n\n"),
      });
    return { status, note };
  }

  addAction("approve", (move, { sent, user }) => {
    const survey = surveyOf(world, move.eventId);
    const trader = traders(world).find(move.sales_vendor_id);
    const pitch = mapPlaces(world).find(Number(sent.map_item_id));
    if (!trader || !pitch || !survey.free.includes(pitch))
      throw new Refusal(409, "This pitch is no longer free", { code: "pitch_taken" });
    // The trader's present pitch is left out, or they would count twice in a zone's cap and power.
    const others = survey.placed.filter((each) => each.trader !== trader);
    const findings = survey.problemsOf({ trader, pitch }, others).filter(({ severity }) => severity === "blocker");
    if (findings.length) {
      const data = { findings, traders: namesOf([trader, ...others.map((each) => each.trader)]) };
      throw new Refusal(422, "The pitch doesn't suit this trader", { code: "placement_refused", data });
    }
    // This throws for a request that has been answered, so it must run before takePitch, or the
    // trader would be moved all the same.
    const changes = answer(move, "approved", sent, `You now have ${pitch.name}.`);
    takePitch(world, trader, pitch, user);
    amend<TraderRow>(world, "sales_vendor", trader, {}, user);
    return changes;
  });
  addAction("decline", (move, { sent }) => answer(move, "declined", sent, "We can't give you another pitch."));
}
