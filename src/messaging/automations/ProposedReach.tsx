/*
 * Looks up the recipe that a suggestion names and hands its usual form values, with the
 * suggestion's channel and text laid over them, to AutomationReach. Nothing shows until the
 * recipes are loaded, or when none has the proposed key.
 */
import { useQuery } from "@tanstack/react-query";
import { listQuery } from "@/kernel/cache/queries";
import { messagingPath } from "../hub/messaging-api";
import { AutomationRecipe, type MessagingSuggestion } from "../hub/messaging-records";
import { automationFormValues } from "./automation-rules";
import { AutomationReach } from "./AutomationReach";

interface Props {
  brandId: string;
  suggestion: MessagingSuggestion;
}

/** Where an automatic message that Orin suggests would go out. */
export function ProposedReach({ brandId, suggestion: { event, proposal } }: Props) {
  const path = messagingPath(brandId, "automations");
  const recipes = useQuery(listQuery({ path, of: AutomationRecipe, at: "recipes" }));
  const recipe = recipes.data?.find(({ key }) => key === proposal.recipe);
  if (!recipe) return null;
  const usual = automationFormValues(recipe, undefined, event);
  // An empty text in the proposal counts as none, so the recipe's starter text stays.
  const values = { ...usual, channel: proposal.channel, smsBody: proposal.smsBody || usual.smsBody };
  return <AutomationReach {...{ brandId, recipe, values }} />;
}
