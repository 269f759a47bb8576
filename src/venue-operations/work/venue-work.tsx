// What every page of a brand's venue work stands on.
import { useTranslation } from "react-i18next";
import { useSearchParams } from "react-router";
import { toPositiveSafeInteger } from "@/kernel/api/loose-values";
import { failureStatus } from "@/kernel/api/failures";
import { refresh } from "@/kernel/cache/refresh";
import { useOpenBrand } from "@/kernel/brands/useOpenBrand";
import { FormDialog, type FormDialogProps } from "@/kernel/form/FormDialog";
import { useWrite, type Attempt, type WriteOptions } from "@/kernel/form/useWrite";
import { useMay } from "@/kernel/roles/useMay";
import { titled } from "@/kit/values/sentences";

/** Below it lie all of a brand's spaces, holds, offers and settlements; refreshed, it renews all of them. */
export const venuePath = (brandId: string) => `brand/${brandId}/venue-ops`;

export function useVenueWork() {
  const { id: brandId } = useOpenBrand();
  const [address] = useSearchParams();
  const eventId = toPositiveSafeInteger(address.get("event"));
  return {
    brandId,
    path: venuePath(brandId),
    canEdit: useMay("brand.venueWork"),
    /** The event to which the page is narrowed. */
    eventId: eventId === null ? undefined : String(eventId),
  };
}

/**
 * A change in the brand's venue work, which may also change what an event has booked and owes. Also after a refusal, the
 * lists show what the server has.
 */
export function useVenueWrite<Input = void, Answer = unknown>({ write, ...options }: WriteOptions<Input, Answer>) {
  const { t } = useTranslation("venueOps");
  const { path } = useVenueWork();
  const failure = { version_conflict: t("errors.conflict"), otherwise: t("errors.generic") };
  return useWrite({
    refreshes: { path: [path, "event"] },
    failure,
    ...options,
    async write(input: Input, attempt: Attempt) {
      try {
        return await write(input, attempt);
      } catch (refusal) {
        if (failureStatus(refusal)) void refresh({ path });
        throw refusal;
      }
    },
  });
}

export function VenueFormDialog<Values extends object>(props: FormDialogProps<Values>) {
  const { t } = useTranslation("venueOps");
  const message = titled(t("conflict.title"), t("conflict.body"));
  const conflictTexts = { message, loadTheirs: t("conflict.loadLatest"), keepMine: t("conflict.saveMine") };
  return <FormDialog conflictTexts={conflictTexts} {...props} />;
}
