/*
 * Offers two ways on after a save was refused because the booking had changed: keep one's changes
 * or reload. Either way it fetches the latest copy and hands it to the parent. Reloading then
 * resets the surrounding form and closes the notice, while keeping puts the user's changes over
 * the new values and turns the notice into a report of what the colleague changed.
 */
import { useQueryClient } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";
import { useForm } from "@/kit/form/useForm";
import { Callout } from "@/kit/status/Callout";
import { sentences } from "@/kit/values/sentences";
import { buildGroupBookingFormValues, cartOf, isSameCart, overTheirs, type BookingValues } from "./booking-form";
import { groupBookingQuery, type GroupBooking } from "./group-booking";

interface Props {
  booking: GroupBooking;
  currency: string;
  /** The values that the refused changes were made to. */
  before: BookingValues;
  /** The next save is based on this copy, with or without the user's changes. */
  onLatest: (latest: GroupBooking) => void;
  /**
   * Called after a reload only; once changes are kept, the notice stays to tell what is new.
   */
  onDone: () => void;
}

/**
 * Kept outside the component so that the ref stays the same function: React would call a new one
 * after each render and scroll again. It gets null when the box is removed.
 */
const scrollTo = (box: HTMLElement | null) => box?.scrollIntoView({ block: "nearest" });

/** What to do about a save that a colleague's got ahead of. */
export function GroupBookingConflictNotice({ booking, currency, before, onLatest, onDone }: Props) {
  const { t } = useTranslation("groupBookings", { keyPrefix: "form.conflict" });
  const client = useQueryClient();
  const form = useForm<BookingValues>();
  // The way being loaded, if any. It disables both buttons, so that two recoveries can't overlap.
  const [recovery, setRecovery] = useState<"keep" | "reload">();
  const [hasFailed, setFailed] = useState(false);
  const [kept, setKept] = useState<{ purchaserName?: string; theirs?: BookingValues }>();

  async function recover(way: "keep" | "reload") {
    setRecovery(way);
    // With a stale time of 0, `fetchQuery` asks the server even if the cached copy still counts as
    // fresh, which may be the very copy that lost.
    const query = { ...groupBookingQuery(booking.eventId, booking.id), staleTime: 0 };
    // A failed load becomes undefined: the form is left as it is, the text changes and both
    // choices can be tried again.
    const latest = await client.fetchQuery(query).catch(() => undefined);
    setRecovery(undefined);
    setFailed(!latest);
    if (!latest) return;
    onLatest(latest);
    if (way === "reload") {
      form.reset();
      return onDone();
    }
    const theirs = buildGroupBookingFormValues(latest, currency);
    // `before` is the common ground of both sides, needed to tell the user's own changes from the
    // colleague's.
    form.rebase(theirs, (mine) => overTheirs(theirs, before, mine));
    // Purchaser and cart are mentioned only where the latest copy differs from `before`, not where
    // just the user changed them.
    setKept({
      purchaserName: theirs.purchaser.customerId === before.purchaser.customerId ? undefined : latest.purchaser?.name,
      theirs: isSameCart(theirs, before) ? undefined : theirs,
    });
  }

  const small = { variant: "tertiary", size: "xs" } as const;
  const choice = (way: "keep" | "reload", label: string) => (
    <Button {...small} disabled={!!recovery} isLoading={recovery === way} onClick={() => void recover(way)}>
      {label}
    </Button>
  );
  // The offer of their cart goes away once the form holds that cart, and comes back if the user
  // edits it again.
  const theirs = kept?.theirs;
  return (
    <div ref={scrollTo} className="tw:scroll-my-4">
      {kept ? (
        <Callout role="status">
          {kept.purchaserName && <p>{t("purchaserNow", { name: kept.purchaserName })}</p>}
          <p>{t("keptChanges")}</p>
          {theirs && !isSameCart(theirs, form.values) && (
            <>
              <p>{t("cartChanged")}</p>
              <Button {...small} onClick={() => form.patch(cartOf(theirs))}>
                {t("useTheirCart")}
              </Button>
            </>
          )}
        </Callout>
      ) : (
        <Callout role="alert" iconName="warning">
          <p>{hasFailed ? t("loadFailed") : sentences(t("saveConflict"), t("saveConflictChoices"))}</p>
          <div className="tw:flex tw:flex-wrap tw:gap-2">
            {choice("keep", t("keepMyChanges"))}
            {choice("reload", t("reloadBooking"))}
          </div>
        </Callout>
      )}
    </div>
  );
}
