/*
 * Shows the form that creates a tracking link for an event, with an optional promoter. The
 * promoters are loaded when the dialog opens, and a failure there replaces only the promoter
 * field, so a link can still be created without one. Submitting hands the values to `create`,
 * which posts them and refreshes the path that the list of links reads.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { FormDialog } from "@/kernel/form/FormDialog";
import { useWrite } from "@/kernel/form/useWrite";
import { SelectField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { RetryPanel } from "@/kit/status/RetryPanel";
import { getEventPromoters } from "@/promoters/event-promoters";
import { trackingLinksPath } from "../tracking-links";
import { createTrackingLink, type TrackingLinkDraft } from "./tracking-link-service";

export function CreateTrackingLinkDialog({ eventId, onClose }: { eventId: string; onClose: () => void }) {
  const { t } = useTranslation("events", { keyPrefix: "trackingLinks" });
  const { t: common } = useTranslation();
  // `isLoadingError` is true only when the first load fails. If a later refetch fails, the
  // promoters already loaded stay on offer.
  const promoters = useQuery(getEventPromoters(eventId));
  const create = useWrite({
    write: (draft: TrackingLinkDraft, attempt) => createTrackingLink(eventId, draft, attempt),
    refreshes: { path: trackingLinksPath(eventId) },
    // The server's own message wins; an empty or missing one gives way to the translated text.
    success: ({ data }) => data?.message || t("createSuccess"),
  });

  return (
    <FormDialog
      title={t("createTrackingLink")}
      submitLabel={t("createTrackingLink")}
      initialValues={{ name: "", promoterId: "" }}
      onSubmit={create}
      onClose={onClose}
    >
      {({ values, patch }) => (
        <>
          <TextField
            name="name"
            label={t("name")}
            placeholder={t("namePlaceholder")}
            required={common("fieldRequired")}
            isFirst
          />
          {promoters.isLoadingError ? (
            <RetryPanel onRetry={() => void promoters.refetch()} />
          ) : (
            <SelectField
              name="promoterId"
              label={t("promoterOptional")}
              hint={t(promoters.data?.length === 0 ? "noPromoters" : "promoterHint")}
              placeholder={t("selectPromoter")}
              isClearable
              isLoading={promoters.isLoading}
              options={promoters.data?.map(({ id, name, email }) => ({ value: id, label: name || email })) ?? []}
              onChange={(chosen) => {
                // Looks up the name itself, not the option's label, because the label of a
                // promoter without a name is the email address, which shouldn't become the link's
                // name.
                const name = promoters.data?.find(({ id }) => id === chosen)?.name;
                // Only a blank name is filled in: "  " is replaced by the promoter's name, while
                // "Flyer" stays.
                if (name && !values.name.trim()) patch({ name });
              }}
            />
          )}
        </>
      )}
    </FormDialog>
  );
}
