// Outside AI assistants that sell tickets. A brand turns each on or off; an event pauses and resumes it.
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { failureCode, failureStatus, isAbortError, isVersionConflict } from "@/kernel/api/failures";
import { flag, id, record, text, version, type Infer } from "@/kernel/api/record";
import { listQuery } from "@/kernel/cache/queries";
import { claimFailure } from "@/kernel/form/untold-failures";
import { useWrite } from "@/kernel/form/useWrite";
import { isStaffUser } from "@/kernel/roles/roles";
import { isRolloutFlagOn } from "@/kernel/rollout-flags";
import { useAppSelector } from "@/kernel/store/store";
import type { ConfirmRequest } from "@/kit/dialogs/useConfirm";

/**
 * The fields that both kinds of channel share. `revision` goes back with each change, which is how
 * a change based on an outdated list can end in a version conflict.
 */
const Platform = record({ platformId: id, platformName: text, platformLogo: text, revision: version });
export type Platform = Infer<typeof Platform>;

/**
 * An event sees two separate states: whether the brand sells through the channel, and whether this
 * event has paused it.
 */
const SellingChannel = record({ ...Platform.fields, brandSelling: flag, paused: flag });
export type SellingChannel = Infer<typeof SellingChannel>;

/**
 * A brand has a single switch, so there is no pause here.
 */
const AssistantSalesChannel = record({ ...Platform.fields, selling: flag });
export type AssistantSalesChannel = Infer<typeof AssistantSalesChannel>;

type Scope = "event" | "brand";
/**
 * Tied to the scope so that the compiler refuses, say, "pause" for a brand.
 */
type Actions = { event: "pause" | "resume"; brand: "turn_on" | "turn_off" };

/**
 * The plural comes from the added "s": "event" and "7" give "events/7/selling-channels".
 */
const pathOf = (scope: Scope, ownerId: string) => `${scope}s/${ownerId}/selling-channels`;

export const eventChannelsQuery = (eventId: string, brandId: string) =>
  listQuery({ path: pathOf("event", eventId), of: SellingChannel, brandId });

export const brandChannelsQuery = (brandId: string) =>
  listQuery({ path: pathOf("brand", brandId), of: AssistantSalesChannel });

/**
 * Staff see the channels before the rollout, with a badge saying that others don't. Once the flag
 * is on, everyone sees them and the badge goes.
 */
export function useSellingChannelAccess() {
  const isStaff = useAppSelector(({ auth }) => !!auth.user && isStaffUser(auth.user));
  const isRolledOut = isRolloutFlagOn("aiAssistantSales");
  return { isVisible: isStaff || isRolledOut, showStaffOnlyBadge: isStaff && !isRolledOut };
}

/**
 * A 404 is treated like the explicit code.
 */
const isNotAvailableYet = (failure: unknown) =>
  failureCode(failure) === "not_available" || failureStatus(failure) === 404;

/** The key of a failed load's text, and what can be done about it. */
export function loadProblemOf(failure: unknown) {
  // Comes before the general case, which would offer a retry. A 403 gets no retry either.
  if (isNotAvailableYet(failure)) return { key: "errors.notAvailableYet", canRetry: false, isNotAvailableYet: true };
  const isRefused = failureStatus(failure) === 403;
  return { key: isRefused ? "errors.forbidden" : "errors.loadFailed", canRetry: !isRefused, isNotAvailableYet: false };
}

/**
 * The order matters: the specific codes are tested before the bare status, so a 403 with
 * "brand_not_selling" still names the brand as the reason. Anything unrecognised falls back to the
 * scope's own text, such as "errors.eventChangeFailed".
 */
function changeProblemOf(failure: unknown, scope: Scope): string {
  if (failureCode(failure) === "brand_not_selling") return "errors.brandNotSelling";
  if (isVersionConflict(failure)) return "errors.changedMeanwhile";
  if (isNotAvailableYet(failure)) return "errors.notAvailableYet";
  return failureStatus(failure) === 403 ? "errors.forbidden" : `errors.${scope}ChangeFailed`;
}

/** Changes one channel of an event or a brand, once the user has confirmed it. The screen places `dialog`. */
export function useChannelChange<Of extends Scope>(scope: Of, ownerId: string) {
  const { t } = useTranslation("aiAssistantSales");
  const [changeErrorMessage, setError] = useState<string>();
  type Change = { channel: Platform; action: Actions[Of]; question: ConfirmRequest };
  const change = useWrite({
    // Clears the message of the previous change, so an old error doesn't stand beside a new
    // attempt.
    write({ channel: { platformId, revision }, action }: Change, attempt) {
      setError(undefined);
      return apiClient.post(pathOf(scope, ownerId), { platformId, action, revision }, attempt);
    },
    // The caller words the question, since it knows the channel and the action. Afterwards a
    // brand's change refreshes by brand id, while an event's refreshes just its own list.
    confirm: ({ question }) => question,
    refreshes: scope === "brand" ? { brandId: ownerId } : { path: pathOf(scope, ownerId) },
  });
  // An aborted change leaves no message. Other failures are claimed because they are told here,
  // through `changeErrorMessage`.
  function showFailure(failure: unknown) {
    if (isAbortError(failure)) return;
    claimFailure(failure);
    setError(t(changeProblemOf(failure, scope)));
  }
  return {
    // Rejections end in `showFailure`, so callers have nothing to await or catch.
    requestChange: (asked: Change) => void change(asked).catch(showFailure),
    pendingPlatformId: change.pendingInput?.channel.platformId ?? null,
    changeErrorMessage,
    dialog: change.dialog,
  };
}
