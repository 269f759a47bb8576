/*
 * Lays out the guest's event form beside its summary and guards the way to registration and
 * sign-in. Each render turns the form's values into a draft for the autosave hook, whose state
 * feeds the indicator and the messages. Both links share one click handler, which holds back
 * navigation until the draft is saved and unfinished tickets are completed.
 */
import { useState, type MouseEvent } from "react";
import { useTranslation } from "react-i18next";
import { Link, useNavigate } from "react-router";
import { AuthLanguageSelect } from "@/auth/AuthLanguageSelect";
import { GUEST_HANDOFF_PATH } from "@/auth/guest-draft-service";
import { asset } from "@/kernel/asset";
import { Button } from "@/kit/actions/Button";
import { cn } from "@/kit/cn";
import { useForm } from "@/kit/form/useForm";
import { Icon } from "@/kit/icons/Icon";
import { guestStartWalkthrough } from "@/kit/walkthrough/definitions/events";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { sentenceGap } from "@/kit/values/sentences";
import type { EventWizardValues } from "../wizard/wizard-values";
import { hasUnfinishedTicket, toGuestDraft } from "./guest-values";
import { GuestFields } from "./GuestFields";
import { GuestSummary } from "./GuestSummary";
import { useGuestAutosave, type SaveState } from "./useGuestAutosave";

/**
 * Encoding keeps the slashes of the return path inside the one `next` parameter, as %2F.
 */
const withHandoff = (path: string) => `${path}?next=${encodeURIComponent(GUEST_HANDOFF_PATH)}`;

export function GuestEditor() {
  const { t } = useTranslation("events", { keyPrefix: "guestStart" });
  const navigate = useNavigate();
  const { values } = useForm<EventWizardValues>();
  // The hook receives the whole draft anew on each render; `save` is also called directly before
  // leaving, without waiting for the autosave.
  const { state, save } = useGuestAutosave(toGuestDraft(values));
  const [isLeaving, setIsLeaving] = useState(false);
  // Set by an attempt to leave, so that the ticket message doesn't greet someone who is still
  // typing. It shows only while the tickets are unfinished too, and so disappears as soon as they
  // are completed.
  const [hasTried, setHasTried] = useState(false);
  const isUnfinished = hasUnfinishedTicket(values);
  useWalkthrough(guestStartWalkthrough);

  /** Nobody leaves for their account before the platform has what they typed. */
  const afterSaving = (path: string) => ({
    to: withHandoff(path),
    // Passed to a router `Link` along with `to`, which the link follows itself unless the handler
    // prevents it.
    onClick(event: MouseEvent) {
      // With no save begun and no template behind the event, the link works as an ordinary one. An
      // event with `createdFrom` is saved first even if nothing was typed, because its starting
      // values are worth keeping.
      if (state === "idle" && !values.createdFrom) return;
      // Must come before the asynchronous save: the link checks for a prevented click as soon as
      // this handler returns.
      event.preventDefault();
      setHasTried(isUnfinished);
      if (isUnfinished) return;
      setIsLeaving(true);
      // After a successful save the button goes on loading until the next page replaces this one.
      // A failed save releases it and leaves the visitor here with their values.
      void save().then((isSaved) => (isSaved ? navigate(withHandoff(path)) : setIsLeaving(false)));
    },
  });

  return (
    <div className="tw:min-h-dvh tw:bg-canvas tw:px-3 tw:pb-12 tw:sm:px-6">
      <header className="tw:mx-auto tw:flex tw:max-w-6xl tw:items-center tw:justify-between tw:py-4">
        <img src={asset("/resources/images/new-logo.svg")} alt="logo" height={28} className="tw:h-7" />
        <AuthLanguageSelect />
      </header>
      <main className="tw:mx-auto tw:max-w-6xl">
        <h1 className="tw:mt-4 tw:mb-1 tw:text-2xl tw:font-semibold tw:tracking-tight">{t("title")}</h1>
        <p className="tw:mb-5 tw:text-ink-soft">{t("subtitle")}</p>
        <div className="tw:grid tw:grid-cols-1 tw:items-start tw:gap-5 tw:lg:grid-cols-[minmax(0,1fr)_300px]">
          <div className="tw:flex tw:flex-col tw:gap-2">
            <GuestFields />
            <SaveIndicator state={state} />
          </div>
          <div className="tw:flex tw:flex-col tw:gap-3 tw:lg:sticky tw:lg:top-4">
            <GuestSummary values={values} />
            <div data-walkthrough="guest-start-continue" className="tw:flex tw:flex-col tw:gap-2 tw:text-center">
              <Button as={Link} {...afterSaving("/registration")} className="tw:w-full" isLoading={isLeaving}>
                {t("continue")}
              </Button>
              <p className="tw:text-sm tw:text-ink-soft">
                {t("haveAccount")}
                {sentenceGap()}
                <Link {...afterSaving("/signin")} className="tw:link tw:underline">
                  {t("signIn")}
                </Link>
              </p>
              {hasTried && isUnfinished && (
                <p role="alert" className="tw:text-sm tw:text-danger">
                  {t("ticketsUnfinished")}
                </p>
              )}
              {state === "failed" && <p className="tw:text-sm tw:text-danger tw:max-lg:hidden">{t("notSavedYet")}</p>}
            </div>
          </div>
        </div>
      </main>
    </div>
  );
}

/**
 * Text keys under `guestStart`, one for each save state; a new state needs its entry here.
 */
const STATE_TEXTS = { idle: "savedAsYouType", saving: "saving", failed: "saveFailed", saved: "saved" };

/**
 * An `output` element is a live region, so screen readers can announce a changed save state
 * without moving the focus.
 */
function SaveIndicator({ state }: { state: SaveState }) {
  const { t } = useTranslation("events", { keyPrefix: "guestStart" });
  return (
    <output
      className={cn(
        "tw:flex tw:items-center tw:gap-1.5 tw:p-0 tw:text-sm",
        state === "failed" ? "tw:text-danger" : "tw:text-ink-soft",
      )}
    >
      {state === "saved" && <Icon name="tick-circle" size={14} />}
      {t(STATE_TEXTS[state])}
    </output>
  );
}
