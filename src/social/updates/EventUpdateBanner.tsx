/*
 * Shows the update that is running for an event and lets the user end it, which resumes the posts
 * it paused. `EventUpdateBanner` reads the active update and either hands it to `ActiveUpdate`,
 * offers to start one, or draws nothing. `ActiveUpdate` doesn't read the update itself, so the
 * dialog that finds one already running can draw it too and close through `onResumed`.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { Link } from "react-router";
import { failureStatus } from "@/kernel/api/failures";
import { useWrite } from "@/kernel/form/useWrite";
import { claimFailure } from "@/kernel/form/untold-failures";
import { useFormat } from "@/kernel/format/useFormat";
import { useMay } from "@/kernel/roles/useMay";
import { Button } from "@/kit/actions/Button";
import { showToast } from "@/kit/popups/toast";
import { Callout } from "@/kit/status/Callout";
import { sentences } from "@/kit/values/sentences";
import { changedByUpdate, eventUpdateActiveQuery, EventUpdateService, type SocialEventUpdate } from "./event-updates";

interface EventUpdateBannerProps {
  brandId: string;
  eventId: string;
  /** Above a calendar it also offers to start an update. */
  placement: "calendar" | "page";
  canStart?: boolean;
  onPostUpdate?: () => void;
}

/** Says that fans are being told of a change, and resumes the posts that it holds back. Its texts stand in `socialEventUpdate`. */
export function EventUpdateBanner({ brandId, eventId, placement, canStart, onPostUpdate }: EventUpdateBannerProps) {
  const { t } = useTranslation("socialEventUpdate", { keyPrefix: "entry" });
  const { data: update, isError } = useQuery(eventUpdateActiveQuery(brandId, eventId));
  // Checked before `isError`, so an update that was read earlier stays on show when a later read
  // fails.
  if (update) return <ActiveUpdate brandId={brandId} update={update} />;
  // Undefined means that the answer isn't there yet, whereas null means that no update is active.
  // Offering a start in the first case would flash a prompt that may be wrong a moment later.
  if (update === undefined || isError || placement !== "calendar" || !canStart || !onPostUpdate) return null;
  return (
    <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-x-3 tw:gap-y-1 tw:text-sm tw:text-ink-soft">
      {t("calendarPrompt")}
      <Button variant="tertiary" size="sm" onClick={onPostUpdate}>
        {t("postUpdate")}
      </Button>
    </div>
  );
}

/**
 * Each name is both a key of the counts in the answer and the end of a text key under `resume`.
 * Their order is the order of the sentences in the toast.
 */
const RESTORED = ["scheduled", "pendingApproval", "draft", "unchanged"] as const;

interface ActiveUpdateProps {
  brandId: string;
  update: SocialEventUpdate;
  onResumed?: () => void;
}

export function ActiveUpdate({ brandId, update, onResumed }: ActiveUpdateProps) {
  const { t } = useTranslation("socialEventUpdate");
  const format = useFormat();
  // `count` picks the plural form in i18next, while `formatted` is the number as the user's locale
  // writes it.
  const counted = (count: number) => ({ count, formatted: format.number(count) });
  const { pausedCount, options, createdBy, createdAt } = update;
  // With nothing to resume, it only ends the update: each text has a form for none.
  const paused = counted(pausedCount);
  // The link leads to the assistant section, so it is offered only to those who have that
  // section's right.
  const hasDrafts = useMay("brand.social.assistant") && options.draftUpdatePosts;
  const eventId = String(update.eventId);
  const resume = useWrite({
    write: ({ id, lockVersion }: SocialEventUpdate, attempt) =>
      EventUpdateService.resume(brandId, eventId, id, lockVersion, attempt),
    confirm: {
      title: t("resume.title", paused),
      message: t("resume.description", paused),
      confirmLabel: t("resume.confirm", paused),
      cancelLabel: t("resume.keep", paused),
    },
    refreshes: changedByUpdate(brandId, eventId),
    // With 3 posts restored as scheduled, 1 as a draft and none of the other kinds, the toast has
    // the "done" sentence and two more.
    success: ({ restored }) =>
      sentences(
        t("resume.done", paused),
        ...RESTORED.filter((kind) => restored[kind] > 0).map((kind) => t(`resume.${kind}`, counted(restored[kind]))),
      ),
    failure: { 409: t("resume.conflict"), otherwise: t("toast.resumeFailed", paused) },
    onSuccess: onResumed,
  });
  // Catches whatever the resume rejects with, but claims only a 409, to show it as a warning.
  // Other failures stay unclaimed here.
  const tellConflict = (failure: unknown) => {
    if (failureStatus(failure) === 409) showToast(claimFailure(failure), "warning");
  };
  return (
    <Callout role="status" iconName="warning">
      <p className="tw:font-medium">{t(pausedCount > 0 ? "banner.titlePaused" : "banner.title")}</p>
      <p className="tw:line-clamp-2">{update.reason}</p>
      <p className="tw:text-ink-soft">
        {sentences(
          pausedCount > 0 && t("banner.pausedCount", paused),
          t("banner.startedBy", {
            person: createdBy?.displayName || t("banner.someone"),
            date: format.moment(createdAt),
          }),
        )}
      </p>
      {(update.canResume || hasDrafts) && (
        <div className="tw:flex tw:flex-wrap tw:gap-2">
          {update.canResume && (
            <Button
              variant="tertiary"
              size="sm"
              disabled={resume.isPending}
              onClick={() => void resume(update).catch(tellConflict)}
            >
              {t("banner.resume", paused)}
            </Button>
          )}
          {hasDrafts && (
            <Button
              as={Link}
              to={`/brand/${brandId}/social/assistant?event_id=${eventId}`}
              variant="tertiary"
              size="sm"
            >
              {t("banner.seeDrafts")}
            </Button>
          )}
        </div>
      )}
      {resume.dialog}
    </Callout>
  );
}
