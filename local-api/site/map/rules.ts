/*
 * Keeps an event's site rules and serves them as a collection. A new rule is typed as a sentence,
 * which is read against the places on that event's map; the kind and parameters found there are
 * what the survey later works with.
 */
import { Refusal } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { addCollection, workspaceTable, type WorkspaceRow } from "../../workspace/collection.ts";
import type { World } from "../../world.ts";
import { placesOf } from "../map-places.ts";
import { readRule, type RuleParams } from "./read-rule.ts";

const ruleFields = {
  /** In the words of the event team. */
  text: "",
  /** "keep_apart", "keep_near", "zone_cap", "keep_clear" or "power_supply". */
  kind: "",
  params: {} as RuleParams,
};

export const rules = workspaceTable(ruleFields, () => [
  { id: "1", eventId: "101", text: "Keep the fire lane clear", kind: "keep_clear", params: { items: [13] } },
]);
type RuleRow = WorkspaceRow & typeof ruleFields;

export const rulesOf = (world: World, eventId: string): RuleRow[] =>
  rules(world).all((rule) => rule.eventId === eventId);

export function addRuleRoutes(api: Api): void {
  addCollection<RuleRow>(api, {
    path: "site-plan/rules",
    kind: "site_plan_rule",
    table: rules,
    fields: ruleFields,
    // The places must be those of the rule's own event, since the parameters hold their ids. A
    // sentence that can't be read is refused here, so it doesn't become a rule that tests nothing.
    onCreate({ eventId, text }) {
      const read = readRule(text, placesOf(api.world, eventId));
      if (!read) throw new Refusal(422, "Orin can't read this as a rule", { code: "rule_not_read" });
      return read;
    },
  });
}
