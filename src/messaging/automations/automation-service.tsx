/*
 * Holds the query for a brand's automations and the writes that toggle, save and delete them. Each
 * write goes through useWrite with a confirmation that tells whom the change affects, and
 * refreshes what is cached under the brand's messaging path. Changes and deletions carry the
 * version that the caller last saw, so that the server can notice a conflict. Form values pass
 * through toAutomationInput before they are compared or sent.
 */
import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { pagedQuery } from "@/kernel/cache/queries";
import { changesOf } from "@/kernel/form/form-values";
import { useWrite } from "@/kernel/form/useWrite";
import { sentenceGap, sentences } from "@/kit/values/sentences";
import { messagingPath, toMessagingBody } from "../hub/messaging-api";
import { MessagingAutomation, type AutomationRecipe } from "../hub/messaging-records";
import { displayNameOf, SELL_THROUGH, toAutomationInput, type AutomationValues } from "./automation-rules";
import { AutomationReach } from "./AutomationReach";
import { TextPrice } from "./TextPrice";

const pathOf = (brandId: string, ...id: string[]) => messagingPath(brandId, "automations", ...id);

/** The answer also holds the `recipes`. */
export const automationsQuery = (brandId: string, eventId?: string) =>
  pagedQuery({ path: pathOf(brandId), of: MessagingAutomation, at: "automations", params: { event_id: eventId } });

/** An event's page also has the messages for all events: what stopping or resuming one means for the others. */
function useReach() {
  const { t } = useTranslation("messaging", { keyPrefix: "automations" });
  return ({ eventId, seriesId, series }: MessagingAutomation, isStopping: boolean) => {
    // Goes by the ids, not by the loaded event or series, so a message whose event is gone isn't
    // described as one for all events.
    if (!eventId && !seriesId) return t("appliesToAll");
    const ofSeries = !eventId && series && t("appliesToSeries", { series: series.name });
    return sentences(ofSeries, isStopping && t("widerInstead"));
  };
}

export function useToggleAutomation(brandId: string, recipes: AutomationRecipe[]) {
  const { t } = useTranslation("messaging", { keyPrefix: "automations" });
  const reachOf = useReach();
  return useWrite({
    // The new status is worked out from the row as it was shown, and that row's version goes along
    // with it.
    write: ({ id, status, version }: MessagingAutomation, attempt) =>
      apiClient.patch(pathOf(brandId, id), { status: status === "active" ? "paused" : "active", version }, attempt),
    refreshes: { path: messagingPath(brandId) },
    confirm(automation) {
      const isStopping = automation.status === "active";
      const reach = reachOf(automation, isStopping);
      if (isStopping)
        return { title: t("pauseTitle"), message: sentences(t("pauseMessage"), reach), confirmLabel: t("pause") };
      // A threshold marks a sell-through message, where what may have passed is a level of sales
      // and not a point in time.
      const whatPassed = t(automation.thresholdPercent ? "soldAlready" : "editor.missedHint");
      const recipe = recipes.find(({ key }) => key === automation.recipe);
      const message = (
        <>
          {sentences(t("resumeMessage"), reach, whatPassed)}
          <TextPrice brandId={brandId} purpose={recipe?.purpose} message={automation} />
        </>
      );
      return { title: t("resumeTitle"), message, confirmLabel: t("resume") };
    },
    // The status here is the one from before the write, so "active" means that it has just been
    // paused.
    success: (_, { status }) => t(status === "active" ? "pausedToast" : "resumed"),
    failure: t("saveFailed"),
  });
}

/** Creating one switches it on. */
export function useSaveAutomation(brandId: string, recipe: AutomationRecipe, automation?: MessagingAutomation) {
  const { t } = useTranslation("messaging");
  const name = displayNameOf(t, recipe, automation);
  const cancelLabel = t("automations.keepEditing");
  return useWrite({
    write({ values, saved }: Record<"values" | "saved", AutomationValues>, attempt) {
      const input = toAutomationInput(recipe, values);
      if (!automation) return apiClient.post(pathOf(brandId), { ...toMessagingBody(input), status: "active" }, attempt);
      // Both sides are turned into API fields before they are compared, so an offset counts as one
      // change: 3 hours goes out as 180 minutes, not as a new amount beside an old unit. The
      // version is added afterwards because it is the same on both sides and would drop out of the
      // changes.
      const changes = { ...changesOf(toAutomationInput(recipe, saved), input), version: values.version };
      return apiClient.patch(pathOf(brandId, automation.id), toMessagingBody(changes), attempt);
    },
    refreshes: { path: messagingPath(brandId) },
    confirm({ values }) {
      // Saving a paused one sends nothing to people, so it needs no question. A new one has no
      // automation yet and does ask, since creating it switches it on.
      if (automation?.status === "paused") return undefined;
      return {
        title: automation ? t("automations.confirmSaveTitle") : t("automations.confirmOnTitle", { name }),
        message: (
          <>
            {automation && t("automations.confirmSaveMessage") + sentenceGap()}
            <AutomationReach {...{ brandId, recipe, automation, values }} />
            {recipe.anchor === SELL_THROUGH && sentenceGap() + t("automations.soldAlready")}
          </>
        ),
        confirmLabel: automation ? t("automations.save") : t("automations.switchOn"),
        cancelLabel,
      };
    },
    success: automation ? t("automations.saved") : t("automations.switchedOn", { name }),
    failure: t("automations.saveFailed"),
  });
}

export function useDeleteAutomation(brandId: string, name: string, onDeleted: () => void) {
  const { t } = useTranslation("messaging", { keyPrefix: "automations" });
  const reachOf = useReach();
  return useWrite({
    // A deletion has no body here, so the version travels as a query parameter, and of the attempt
    // just the headers are passed on.
    write: ({ id, version }: MessagingAutomation, { headers }) =>
      apiClient.delete(pathOf(brandId, id), { params: { version }, headers }),
    refreshes: { path: messagingPath(brandId) },
    // Deleting counts as stopping if it is active. For a paused one, nothing is said about a wider
    // message taking its place, as the deletion doesn't change that.
    confirm: (automation) => ({
      title: t("deleteTitle", { name }),
      message: sentences(t("deleteMessage"), reachOf(automation, automation.status === "active")),
      confirmLabel: t("delete"),
      cancelLabel: t("keep"),
      tone: "danger",
    }),
    onSuccess: onDeleted,
    success: t("deleted"),
    failure: t("saveFailed"),
  });
}
