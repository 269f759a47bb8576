/*
 * Gives the campaign screens their launch, pause, resume and cancel buttons, each tied to one
 * shared write. A click starts the write, which may ask a question first, then shows the expected
 * status in the cached lists while the request is on its way. The server's answer replaces that
 * guess, and a failure puts the old row back. The caller has to render the returned `dialog`, or
 * the questions have nowhere to appear.
 */
import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { readSaved } from "@/kernel/api/record";
import { UnpublishedNotice } from "@/kernel/events/UnpublishedNotice";
import { readDate } from "@/kernel/format/dates";
import { useFormat } from "@/kernel/format/useFormat";
import { useWrite } from "@/kernel/form/useWrite";
import { labelled } from "@/kit/values/labelled";
import { changeAtOnce } from "../change-at-once";
import { campaignsPath, isInFlight, SocialCampaign, type CampaignStatus } from "./campaign";

/**
 * These words are also the last part of the request path and the ends of the translation keys for
 * labels and toasts, so renaming one touches all three.
 */
type CampaignAction = "launch" | "pause" | "resume" | "cancel";

/** Shown while the action is sent. Whether a campaign starts at once, only the server knows. */
const SHOWN_STATUS = { pause: "paused", resume: "running", cancel: "cancelled" } as const;

/**
 * A time that is missing or can't be read counts as 1970, hence as past, and the launch question
 * then says that sending starts now.
 */
const isAhead = (time: string | null) => (readDate(time, "UTC") ?? new Date(0)) > new Date();

/**
 * Tells whether a changed row stays in a filtered list: a campaign that is paused leaves a list
 * narrowed to "running" and stays in one without a status filter.
 */
const belongs = ({ status }: SocialCampaign, filters: Record<string, unknown>) =>
  !filters.status || filters.status === status;

/** What can be done to a campaign, by its state. `dialog` has the questions asked first. */
export function useCampaignActions(brandId: string) {
  const { t } = useTranslation("socialCampaigns");
  const format = useFormat();
  const path = campaignsPath(brandId);

  const change = useWrite({
    write: (
      { campaign: { id, lockVersion }, action }: { campaign: SocialCampaign; action: CampaignAction },
      attempt,
    ) => {
      // Launch has no status to show in advance, so its row is handed back unchanged and waits for
      // the answer.
      const status: CampaignStatus | undefined = action === "launch" ? undefined : SHOWN_STATUS[action];
      return changeAtOnce(
        {
          path,
          id,
          // Both fields are set together because the buttons read both: `actionsOf` looks at
          // `sentStatus` for drafts and at `status` for paused campaigns. Returning the same row
          // object for a launch also keeps it in its lists without asking `belongs`.
          change: (row: SocialCampaign) => (status ? { ...row, status, sentStatus: status } : row),
          belongs,
          of: SocialCampaign,
        },
        async () => {
          // Sends the version of the row the user acted on. A version conflict has its own failure
          // text below.
          const answer = await apiClient.post(`${path}/${id}/${action}`, { lock_version: lockVersion }, attempt);
          return readSaved(SocialCampaign, answer, undefined);
        },
      );
    },
    refreshes: { path },
    success: (_, { action }) => t(`toast.${action}`),
    failure: { version_conflict: t("toast.conflict"), otherwise: t("toast.actionFailed") },
    // Only launch and cancel have a question; pause and resume fall through to undefined, as each
    // can be undone by the other.
    confirm({ campaign: { name, totalRecipients, scheduledAt, sentCount, eventId }, action }) {
      if (action === "launch")
        return {
          title: t("confirm.launch.title"),
          message: (
            <>
              <p className="tw:mb-3 tw:font-medium tw:wrap-anywhere">
                {[name, totalRecipients > 0 && labelled(t("columns.recipients"), format.number(totalRecipients))]
                  .filter(Boolean)
                  .join("\n")}
              </p>
              <p>
                {
                  // It may have waited as a draft until after its time.
                  isAhead(scheduledAt)
                    ? t("confirm.launch.later", { time: format.moment(scheduledAt) })
                    : t("confirm.launch.now")
                }
              </p>
            </>
          ),
          details: <UnpublishedNotice eventId={eventId} />,
          confirmLabel: t("actions.launch"),
          cancelLabel: t("confirm.notYet"),
        };
      if (action === "cancel")
        return {
          title: t("confirm.cancel.title"),
          message: t("confirm.cancel.message", { count: sentCount }),
          confirmLabel: t("confirm.cancel.confirm"),
          cancelLabel: t("confirm.cancel.keep"),
          tone: "danger",
        };
      return undefined;
    },
  });

  // The order of the tests decides: a draft by `sentStatus` first, then a campaign in flight, then
  // a paused one. What matches none of them gets an empty list, and so no buttons.
  function actionsOf(campaign: SocialCampaign): CampaignAction[] {
    if (campaign.sentStatus === "draft") return ["launch", "cancel"];
    if (isInFlight(campaign)) return ["pause", "cancel"];
    return campaign.status === "paused" ? ["resume", "cancel"] : [];
  }
  return {
    dialog: change.dialog,
    isPending: change.isPending,
    // Wraps the inner function of the same name, turning bare action names into button props. The
    // campaign is captured here, so a click sends the row as it was when the buttons were built.
    actionsOf: (campaign: SocialCampaign) =>
      actionsOf(campaign).map((action) => ({
        action,
        label: t(`actions.${action}`),
        variant: action === "cancel" ? ("danger" as const) : undefined,
        onClick: () => change.start({ campaign, action }),
      })),
  };
}
