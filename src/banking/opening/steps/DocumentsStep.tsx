/*
 * Collects the documents for the business, then the identification and optional papers of each
 * person, and the consents when the profile goes to the bank. What is asked follows from the form
 * values together with the country's requirements, so answers in earlier steps change what appears
 * here. Business and personal documents both go through AttachmentFields, which keeps uploads
 * within one list from overlapping. Identifications are stored per person under a primary and a
 * secondary path.
 */
import { useState, type ComponentProps } from "react";
import { useTranslation } from "react-i18next";
import { FieldRow } from "@/kit/form/Field";
import { useForm } from "@/kit/form/useForm";
import { CollapsibleCard } from "@/kit/layout/CollapsibleCard";
import { ConsentChecklist } from "../ConsentChecklist";
import { AttachmentField } from "../document-fields";
import { BUSINESS_DOCUMENTS, identifiesByTaxId, needsSecondIdentification } from "../document-rules";
import { requiredBusinessDocumentTags } from "../document-rules";
import { FieldGroup } from "../FieldGroup";
import { PhotoIdFields, TaxIdFields } from "../identity-fields";
import { businessOf, nameOf, PEOPLE, peopleOf, type ProfilePerson } from "../profile";
import type { ProfileValues } from "../profile-edits";
import type { StepProps } from "./step-props";

/**
 * Offered for each person and never required, because PersonSupportingDocuments passes no
 * isRequired.
 */
const SUPPORTING_TAGS = ["PROOF_OF_ADDRESS", "AUTHORISATION_LETTER"];

export function DocumentsStep({ brandId, requirements, isForBank }: StepProps) {
  const { t } = useTranslation("financialProfile", { keyPrefix: "financialProfile" });
  const { values } = useForm<ProfileValues>();
  const tags = requiredBusinessDocumentTags(values, requirements);
  // A structure without a rule, or a rule without alternatives, leaves this empty, and then each
  // tag is required by itself.
  const oneOf = requirements.businessDocumentRules[businessOf(values).business_structure]?.oneOf ?? [];
  const choices = tags.filter((tag) => oneOf.includes(tag));
  // Tags count as alternatives only if at least two of them are asked for. With tags [A, B, C] and
  // oneOf [B, C], A is required while B and C are each optional under a hint. With tags [A, B], B
  // stands alone and is required like A.
  const isChoice = (tag: string) => choices.length > 1 && choices.includes(tag);
  const types = requirements.allowedPhotoIdentificationTypes;
  return (
    <>
      {tags.length > 0 && (
        <FieldGroup
          title={t("sections.businessDocuments")}
          hint={tags.some(isChoice) ? t("sections.oneOf") : undefined}
        >
          <AttachmentFields name={BUSINESS_DOCUMENTS} tags={tags} isRequired={(tag) => !isChoice(tag)} />
        </FieldGroup>
      )}
      {peopleOf(values).map((person, index) => {
        // Form paths go by position, whereas the key and the subject reference use local_id, which
        // does not shift when a person before this one is removed.
        const at = `${PEOPLE}.${index}`;
        // Builds the same fields for either level; the level picks both the path written to and
        // the subjectLevel handed on.
        const photoId = (level: "primary" | "secondary") => (
          <PhotoIdFields
            at={`${at}.identifications.${level}`}
            types={types}
            subjectReference={person.local_id}
            subjectLevel={level}
          />
        );
        // The person's nationality decides between a tax number and a photo document for the
        // primary identification. Whether a second one is needed depends on the profile as a
        // whole, so it applies to all people or to none. A person without a name is titled by
        // number, the first being 1.
        return (
          <FieldGroup key={person.local_id} title={nameOf(person) || t("people.numbered", { number: index + 1 })}>
            {identifiesByTaxId(person.nationality, requirements) ? (
              <TaxIdFields at={`${at}.identifications.primary`} />
            ) : (
              photoId("primary")
            )}
            {needsSecondIdentification(values, requirements) && (
              <>
                <h4 className="tw:text-sm tw:font-semibold">{t("sections.secondId")}</h4>
                {photoId("secondary")}
              </>
            )}
            <PersonSupportingDocuments at={at} person={person} />
          </FieldGroup>
        );
      })}
      {isForBank && (
        <div className="tw:border-t tw:border-line tw:pt-4">
          <ConsentChecklist brandId={brandId} purpose="financial_profile" countryCode={requirements.countryCode} />
        </div>
      )}
    </>
  );
}

/**
 * The name and subject reference are handed on unchanged to each field. Leaving out isRequired
 * makes the whole group optional.
 */
interface AttachmentFieldsProps extends Pick<ComponentProps<typeof AttachmentField>, "name" | "subjectReference"> {
  tags: string[];
  isRequired?: (tag: string) => boolean;
}

/** They share one list, so one file goes up at a time. */
function AttachmentFields({ tags, isRequired, ...shared }: AttachmentFieldsProps) {
  // Holds the tag whose file is going up, or undefined when idle. While A uploads, B is disabled
  // but A stays enabled. The state belongs to one group, so an upload for the business does not
  // block those of a person.
  const [uploading, setUploading] = useState<string>();
  return (
    <FieldRow>
      {tags.map((tag) => (
        <AttachmentField
          key={tag}
          {...shared}
          tag={tag}
          required={isRequired?.(tag)}
          disabled={!!uploading && uploading !== tag}
          onUploading={(isUploading) => setUploading(isUploading ? tag : undefined)}
        />
      ))}
    </FieldRow>
  );
}

/**
 * The card is passed as closed while the person has no supporting documents, and as open once
 * there is one.
 */
function PersonSupportingDocuments({ at, person }: { at: string; person: ProfilePerson }) {
  const { t } = useTranslation("financialProfile", { keyPrefix: "financialProfile.sections" });
  return (
    <CollapsibleCard
      title={<span className="tw:text-sm">{t("optionalSupportingDocuments")}</span>}
      closed={person.attachments.business_person_documents.length === 0}
    >
      <p className="tw:mb-3 tw:text-sm tw:text-ink-soft">{t("personDocumentsHint")}</p>
      <AttachmentFields
        name={`${at}.attachments.business_person_documents`}
        tags={SUPPORTING_TAGS}
        subjectReference={person.local_id}
      />
    </CollapsibleCard>
  );
}
