/*
 * Shows a trader's public listing in a collapsible card and lets them edit and send it. The
 * listing fills the form, and a submit goes to saveListing with the version that was loaded.
 */
import { Form, SubmitButton } from "@/kernel/form/Form";
import { CollapsibleCard } from "@/kit/layout/CollapsibleCard";
import { ReadOnlySection } from "@/kit/layout/ReadOnlySection";
import { Callout } from "@/kit/status/Callout";
import { TraderListingFields } from "@/site/TraderListingFields";
import { useTraderLabels } from "@/site/useTraderLabels";
import type { TraderPage } from "./trader-link";
import { useTraderPortalActions } from "./useTraderPortalActions";

interface TraderListingCardProps {
  token: string;
  /**
   * The type excludes null, so the caller has to check that the page has a listing before it
   * renders this card.
   */
  listing: NonNullable<TraderPage["listing"]>;
  readOnly: boolean;
}

/** What the public reads of them. */
export function TraderListingCard({ token, listing, readOnly }: TraderListingCardProps) {
  const { t, listingStatus } = useTraderLabels();
  const { saveListing } = useTraderPortalActions(token);
  // Status and note are only shown, so they are kept out of the form's values. The version stays
  // in, and comes back on submit, where it is split from the fields again.
  const { status, note, ...values } = listing;
  // A listing that was never sent can be sent as it stands, so its button shows even before
  // anything is changed. With any other status the button waits for an edit. The card starts open
  // only when there is a note to read.
  const isNew = status === "none" || status === "draft";
  return (
    <CollapsibleCard
      closed={!note}
      title={t("portal.listing.title")}
      status={listingStatus(status)}
      contentClassName="tw:flex tw:flex-col tw:gap-4"
    >
      <p className="tw:text-ink-soft">{t("portal.listing.hint")}</p>
      {note && <Callout>{t("portal.listing.asked", { note })}</Callout>}
      <ReadOnlySection disabled={readOnly}>
        <Form
          draftPlace="listing"
          initialValues={values}
          onSubmit={({ version, ...fields }) => saveListing({ fields, version })}
        >
          {({ isDirty }) => (
            <>
              <TraderListingFields descriptionLabel={t("portal.listing.description")} />
              {(isDirty || isNew) && !readOnly && <SubmitButton>{t("portal.listing.send")}</SubmitButton>}
            </>
          )}
        </Form>
      </ReadOnlySection>
    </CollapsibleCard>
  );
}
