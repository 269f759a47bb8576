/*
 * Lists the bank's open requests and lets the user answer each question in a form of its own.
 * Questions of an answerable kind get fields that suit the kind; whatever can't be answered here
 * leads to the hosted identity check instead. Uploads made inside a request carry that request's
 * id, given to the fields through context. Sending an answer refreshes the brand's banking data.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { parse } from "@/kernel/api/record";
import { Form, SubmitButton } from "@/kernel/form/Form";
import { Button } from "@/kit/actions/Button";
import { Badge } from "@/kit/badges/Badge";
import { CheckboxField, CheckboxGroupField, TextAreaField } from "@/kit/form/fields";
import { LoadState } from "@/kit/status/LoadState";
import { providerRequestsWalkthrough } from "@/kit/walkthrough/definitions/banking";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { bankingKeys } from "../banking-keys";
import { AddressFields } from "./AddressFields";
import { ProfileUploadField, UploadContext } from "./document-fields";
import { photoIdentificationProblems, under, type Problems } from "./document-rules";
import { FieldGroup } from "./FieldGroup";
import { PhotoIdFields } from "./identity-fields";
import { Address, BUILT_IN_REQUIREMENTS, businessOf, Identification, type Application, type Question } from "./profile";
import { answerRequest, requestsQuery, uploadDocument } from "./profile-service";
import { inWords } from "./profile-values";
import { ANSWERABLE_KINDS, profileDocumentsList, requestAnswerPayload, type Answer } from "./request-answers";
import { useBrandWrite } from "../requests/useBrandWrite";

const { anchors } = providerRequestsWalkthrough;

interface Props {
  brandId: string;
  application: Application;
  onStartIdentityCheck: () => void;
}

/**
 * Uses `||` and not `??`, so that empty strings are passed over too. The caller falls back
 * further, to the request's title and then to a general one.
 */
const wordsOf = ({ title, text, question, label }: Question) => title || text || question || label;

/** What the bank wants to know before it goes on. */
export function ProviderRequestsPanel({ brandId, application, onStartIdentityCheck }: Props) {
  const { t } = useTranslation("financialProfile", { keyPrefix: "financialProfile.requests" });
  const requests = useQuery(requestsQuery(brandId));
  // Waits until there are rows, because the list it points at is rendered only then.
  useWalkthrough(providerRequestsWalkthrough, { enabled: !!requests.data?.length, skipIfActive: true });
  // Shared by three cases: no requests at all, a request that is hosted or has no questions, and a
  // question whose kind has no form here.
  const hostedStep = (
    <div className="tw:flex tw:flex-col tw:items-start tw:gap-3">
      <p className="tw:text-sm tw:text-ink-soft">{t("hosted")}</p>
      <Button onClick={onStartIdentityCheck}>{t("startIdentityCheck")}</Button>
    </div>
  );
  // Each request gets its own upload context, so the same document fields attach their files to
  // the right request. Answered questions keep their heading and a badge but lose their form.
  return (
    <LoadState of={requests} empty={hostedStep}>
      {(rows) => (
        <div data-walkthrough={anchors.list} className="tw:flex tw:max-w-3xl tw:flex-col tw:gap-4">
          {rows.map(({ id, title, hosted, questions }) => (
            <UploadContext
              key={id}
              value={(file, subject) => uploadDocument(brandId, application, file, { ...subject, requestId: id })}
            >
              {hosted || questions.length === 0 ? (
                <FieldGroup title={title || t("untitled")}>{hostedStep}</FieldGroup>
              ) : (
                questions.map((question) => (
                  <FieldGroup
                    key={question.questionId}
                    title={wordsOf(question) || title || t("untitled")}
                    action={question.answered && <Badge text={t("answered")} variant="success" />}
                  >
                    {!question.answered &&
                      (ANSWERABLE_KINDS.includes(question.kind) ? (
                        <AnswerForm requestId={id} {...{ brandId, application, question }} />
                      ) : (
                        hostedStep
                      ))}
                  </FieldGroup>
                ))
              )}
            </UploadContext>
          ))}
        </div>
      )}
    </LoadState>
  );
}

/**
 * One question belongs to one form, so the answers to a request with several questions are sent
 * separately.
 */
type AnswerFormProps = Pick<Props, "brandId" | "application"> & { requestId: string; question: Question };

function AnswerForm({ brandId, application, requestId, question }: AnswerFormProps) {
  const { t } = useTranslation("financialProfile", { keyPrefix: "financialProfile" });
  const { kind } = question;
  // The business's country prefills both the address and the country that issued the identity
  // document.
  const country = businessOf(application).business_address.country_code;
  const send = useBrandWrite({
    brandId,
    // The whole answer is passed on together with the question, and the payload is built from the
    // two.
    write: (answer: Answer) => answerRequest(brandId, requestId, requestAnswerPayload(question, answer)),
    refreshes: { queryKey: bankingKeys.root(brandId) },
    success: t("requests.sent"),
  });
  // One shape serves all kinds of question. Only the fields of the current kind are rendered, so
  // the others keep these starting values.
  const blank: Answer = {
    text: "",
    chosen: [],
    uploaded: "",
    identity: parse(Identification, { issuing_country_code: country }),
    address: parse(Address, { country_code: country }),
    confirmed: false,
  };
  // Documents already in the application, offered so that they needn't be uploaded again. A tag
  // without a translation is shown as words made from the tag itself, and the person's name tells
  // apart documents that share a tag.
  const held = profileDocumentsList(application).map(({ id, tag, personName }) => {
    const name = t(`documentTags.${tag}`, { defaultValue: inWords(tag) });
    return { value: id, label: personName ? `${name} (${personName})` : name };
  });
  // Covers only what a single field can't decide or what needs the identity rules. Text and
  // confirmation are covered by `required` on their fields, and the address is told to require its
  // street.
  function validate({ chosen, uploaded, identity }: Answer) {
    // Either a new upload or one chosen document is enough. Spreading false adds nothing, so the
    // identity rules leave no trace on other kinds.
    const problems: Problems = {
      uploaded: kind === "document" && !uploaded && chosen.length === 0 && "documentNeeded",
      ...(kind === "identity_document" && under("identity", photoIdentificationProblems(identity))),
    };
    // Paths without a problem stay in the result with an empty value. A document question with
    // nothing chosen or uploaded gives the translated message under `uploaded`; with one document
    // chosen it gives false there.
    return Object.fromEntries(Object.entries(problems).map(([path, key]) => [path, key && t(`validation.${key}`)]));
  }

  return (
    <Form initialValues={blank} validate={validate} onSubmit={send} draftName={false}>
      {kind === "text" && <TextAreaField name="text" label={t("requests.answer")} required />}
      {kind === "document" && (
        <>
          {held.length > 0 && <CheckboxGroupField name="chosen" label={t("requests.held")} options={held} />}
          <ProfileUploadField name="uploaded" label={t("requests.upload")} tag="SUPPORTIVE_OTHER" />
        </>
      )}
      {kind === "identity_document" && (
        <PhotoIdFields at="identity" types={BUILT_IN_REQUIREMENTS.allowedPhotoIdentificationTypes} />
      )}
      {kind === "address" && <AddressFields at="address" required="street" withCountry />}
      {kind === "confirmation" && <CheckboxField name="confirmed" label={t("requests.confirm")} required />}
      <SubmitButton variant="tertiary" data-walkthrough={anchors.send}>
        {t("requests.send")}
      </SubmitButton>
    </Form>
  );
}
