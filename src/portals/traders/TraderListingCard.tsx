import { Form, SubmitButton } from "@/kernel/form/Form";
import { FieldRow } from "@/kit/form/Field";
import { SelectField, TagsField, TextAreaField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { CollapsibleCard } from "@/kit/layout/CollapsibleCard";
import { ReadOnlySection } from "@/kit/layout/ReadOnlySection";
import { Callout } from "@/kit/status/Callout";
import { KINDS } from "@/site/trader-kinds";
import { useTraderLabels } from "@/site/useTraderLabels";
import type { TraderPage } from "./trader-link";
import { useTraderPortalActions } from "./useTraderPortalActions";

interface TraderListingCardProps {
  token: string;
  listing: NonNullable<TraderPage["listing"]>;
  readOnly: boolean;
}

/** What the public reads of them. */
export function TraderListingCard({ token, listing, readOnly }: TraderListingCardProps) {
  const { t, kindLabel, listingStatus } = useTraderLabels();
  const { saveListing } = useTraderPortalActions(token);
  const { status, note, ...values } = listing;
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
          draftName="listing"
          initialValues={values}
          onSubmit={({ version, ...fields }) => saveListing({ fields, version })}
        >
          {({ isDirty }) => (
            <>
              <TextField name="name" label={t("directory.fields.name")} required maxLength={200} />
              <TextAreaField name="description" label={t("portal.listing.description")} maxLength={1000} />
              <FieldRow>
                <SelectField
                  name="kind"
                  label={t("directory.fields.kind")}
                  options={KINDS.map((value) => ({ value, label: kindLabel(value) }))}
                />
                <TagsField
                  name="tags"
                  label={t("directory.fields.tags")}
                  placeholder={t("directory.fields.tagsPlaceholder")}
                />
              </FieldRow>
              <FieldRow>
                <TextField name="website" label={t("directory.fields.website")} inputMode="url" />
                <TextField name="instagram" label={t("directory.fields.instagram")} />
              </FieldRow>
              {(isDirty || isNew) && !readOnly && <SubmitButton>{t("portal.listing.send")}</SubmitButton>}
            </>
          )}
        </Form>
      </ReadOnlySection>
    </CollapsibleCard>
  );
}
