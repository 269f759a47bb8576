/*
 * Joins the publish dialogs to the address, so that a link can open them for the event on screen.
 * On each new history entry the link is checked against the event at hand, the event is fetched
 * anew, and the check is repeated on the fresh copy before the dialog opens. Closing the dialog
 * takes the parameter out of the address again.
 */
import { useEffect, useEffectEvent, useRef, useState } from "react";
import { useTranslation } from "react-i18next";
import { useLocation, useNavigate } from "react-router";
import { usePublishFlow } from "../publish/usePublishFlow";
import { FETCH_EVENT } from "@/kernel/events/event-actions";
import { useAppSelector } from "@/kernel/store/store";
import { form_helper_isEditted } from "@/kit/form/edited-fields";
import { showToast } from "@/kit/popups/toast";
import type { Event } from "@/kernel/events/event";
import { isEventAccessDenied, mayOperateEvent } from "./event-access";
import { asksToPublish, eventLifecycleAllowsPublish, withoutParameter } from "./publish-link";

/** The publish dialogs of the open event, which a link can ask for too. */
export function useEventPublishing(event: Event) {
  const { t } = useTranslation("events");
  const navigate = useNavigate();
  const location = useLocation();
  const user = useAppSelector((state) => state.auth.user);
  // The history entry now shown, or undefined after unmounting; late answers are measured against
  // it.
  const shownEntry = useRef<string>(undefined);
  const isOpenedByLink = useRef(false);
  // Keeps the path rather than a flag, so that the notice disappears on the event's other pages.
  const [publishedOn, setPublishedOn] = useState<string>();
  const flow = usePublishFlow({
    onPublishDialogClosed: clearLink,
    onChanged: (status) => setPublishedOn(status === "published" ? location.pathname : undefined),
  });

  // Only the history entry at which the work began is rewritten: the user may have moved on since.
  function clearLink() {
    isOpenedByLink.current = false;
    if (shownEntry.current !== location.key || !asksToPublish(location)) return;
    void navigate({ search: withoutParameter(location.search, "publish"), hash: location.hash }, { replace: true });
  }

  function openPublishDialog(known: Event) {
    // Only a warning: the dialog opens all the same, without the unsaved edits.
    if (form_helper_isEditted()) showToast(t("container.unsavedNotPublished"), "warning");
    flow.openPublishDialog(known);
  }

  // Open edits stop a link that was merely arrived at, but not one pressed on the page, which
  // carries isPressed in its state.
  const mayFollowLink = (known: Event) =>
    asksToPublish(location) &&
    !flow.isPublishDialogOpen &&
    (location.state?.isPressed || !form_helper_isEditted()) &&
    mayOperateEvent(known, user) &&
    !isEventAccessDenied(known, location.pathname, user);

  const followLink = useEffectEvent((fresh: Event) => {
    if (!mayFollowLink(fresh)) return;
    // A draft, or an event already scheduled or published, gets no dialog, and the link is cleared
    // from the address.
    if (!eventLifecycleAllowsPublish(fresh)) return clearLink();
    isOpenedByLink.current = true;
    openPublishDialog(fresh);
  });

  const arrive = useEffectEvent(() => {
    // Going back from the link closes the dialog that it opened, unless a change is still running.
    // A dialog opened by the button is left alone.
    if (isOpenedByLink.current && !asksToPublish(location) && !flow.isChanging(event.id)) {
      isOpenedByLink.current = false;
      flow.closeDialogs();
    }
    // The copy at hand may be older than the link.
    return mayFollowLink(event) ? FETCH_EVENT(event.id).catch(() => undefined) : undefined;
  });

  useEffect(() => {
    shownEntry.current = location.key;
    // An answer that arrives after the user has moved on is dropped, as is a failed fetch, which
    // yields undefined.
    void arrive()?.then((fresh) => fresh && shownEntry.current === location.key && followLink(fresh));
    return () => void (shownEntry.current = undefined);
  }, [location.key]);

  return {
    ...flow,
    openPublishDialog,
    /** The event was published a moment ago, on the page that is still shown. */
    isJustPublished: publishedOn === location.pathname,
    forgetPublished: () => setPublishedOn(undefined),
  };
}
