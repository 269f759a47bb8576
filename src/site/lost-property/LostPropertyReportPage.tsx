/*
 * Lets a visitor report something lost through a link whose key is in the route, then thanks them
 * with a reference. `TokenPage` loads the organiser and the event, and the form posts through
 * `send`. Success stores the reference for this tab and swaps the form for the thanks. References
 * stored earlier come back as reminders above the form, or in place of the closed text once the
 * link no longer works.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useParams } from "react-router";
import { linkClient } from "@/kernel/api/api-client";
import { failureText } from "@/kernel/api/failures";
import { newRequestKey, requestKeyHeader } from "@/kernel/api/request-key";
import { optional, readSaved, record, text } from "@/kernel/api/record";
import { Form, SubmitButton } from "@/kernel/form/Form";
import { useWrite } from "@/kernel/form/useWrite";
import { PageNotice } from "@/kernel/frame/PageNotice";
import { tabStorage } from "@/kit/browser/stored";
import { TextAreaField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { Callout } from "@/kit/status/Callout";
import { isValidEmail } from "@/kit/values/email-address";
import { sentences } from "@/kit/values/sentences";
import { Organiser } from "@/portals/OrganiserMark";
import { PublicHeader } from "@/portals/PublicFrame";
import { linkPath, tokenLinkQuery } from "@/portals/token-link";
import { TokenPage } from "@/portals/TokenPage";
import { describeSectionFailure } from "@/workspace/describe-failure";

const PublicPage = record({ organiser: optional(Organiser), event: record({ name: text }) });

/**
 * The names are those of the request body, so the values can be posted as they are once
 * `requestKey` is taken out. The form starts from these blanks, and its `validate` wants an email
 * or a phone number that is more than spaces; if both are missing, the message stands at the
 * email.
 */
const NOTHING = {
  description: "",
  lost_where: "",
  lost_when: "",
  contact_name: "",
  contact_email: "",
  contact_phone: "",
};

/** Anybody who has lost something at an event tells its team here. */
export function LostPropertyReportPage() {
  const { t } = useTranslation("eventKit", { keyPrefix: "public" });
  // The refusal texts lie under another prefix, hence a second translator.
  const { t: refusal } = useTranslation("eventKit", { keyPrefix: "errors.codes" });
  const { key = "" } = useParams();
  // Undefined means nothing was sent yet, while an empty text means sent but without a reference.
  // The page therefore compares with undefined; a test for truthiness would show the form again
  // after such a report.
  const [reference, setReference] = useState<string>();
  // A phone that was locked may load the page anew.
  const place = `lost-property/${key}`;
  // One tab may have sent several reports, kept one to a line: two stored lines give two
  // reminders, and nothing stored gives none.
  const references = tabStorage.read(place)?.split("\n") ?? [];
  const reminders = references.map((known) => t("thanksBody", { reference: known }));
  // Passed uncalled, so React makes the key once and later renders keep it.
  const [requestKey] = useState(newRequestKey);
  const send = useWrite({
    // One key for the form: what is corrected after a lost answer is still one report.
    write: async ({ requestKey: sentKey, ...report }: typeof NOTHING & { requestKey: string }) =>
      readSaved(
        record({ reference: text }),
        await linkClient.post(`${linkPath("lost-property", key)}/reports`, report, {
          headers: requestKeyHeader(sentKey),
        }),
        { reference: "" },
      ),
    // An empty reference is not stored, as it would come back as a blank reminder, but it still
    // leads to the thanks.
    onSuccess(sent) {
      if (sent.reference) tabStorage.write(place, [...references, sent.reference].join("\n"));
      setReference(sent.reference);
    },
    // Two refusals are worded by this page; where `failureText` gives null or undefined, the
    // shared description is used.
    failure: (failure) =>
      failureText(failure, { request_key_reused: t("alreadySent"), link_revoked: t("closedTitle") }) ??
      describeSectionFailure("eventKit", failure),
  });
  // Serves both for a link that is not found and for one that is closed. Somebody who has already
  // reported from this tab sees their references here instead of the general text.
  const isClosed: [string, string] = [t("closedTitle"), sentences(...reminders) || t("closedBody")];

  return (
    <TokenPage
      link={tokenLinkQuery({ kind: "lost-property", token: key, of: PublicPage })}
      keepsLastPage
      texts={{ loading: t("loading"), failed: [t("loadError")], notFound: isClosed, closed: () => isClosed }}
    >
      {({ organiser, event }) =>
        reference !== undefined ? (
          <PageNotice iconName="tick-circle" title={t("thanksTitle")}>
            {reference && t("thanksBody", { reference })}
          </PageNotice>
        ) : (
          <>
            <PublicHeader organiser={organiser} title={t("title")}>
              <p>{t("intro", { organiser: organiser?.name ?? "", event: event.name })}</p>
            </PublicHeader>
            {reminders.map((reminder) => (
              <Callout key={reminder} iconName="tick-circle">
                {reminder}
              </Callout>
            ))}
            <Form
              draftPlace="lost-property"
              initialValues={{ ...NOTHING, requestKey }}
              validate={({ contact_email, contact_phone }) => ({
                contact_email: !contact_email.trim() && !contact_phone.trim() && t("contactRequired"),
              })}
              onSubmit={send}
            >
              <TextAreaField name="description" label={t("what")} required={t("whatRequired")} />
              <TextField name="lost_where" label={t("where")} />
              <TextField name="lost_when" label={t("when")} />
              <TextField name="contact_name" label={t("name")} autoComplete="name" />
              <TextField
                name="contact_email"
                type="email"
                label={t("email")}
                autoComplete="email"
                check={(email) => !isValidEmail(email) && refusal("invalid_email")}
              />
              <TextField name="contact_phone" type="tel" label={t("phone")} autoComplete="tel" />
              <p className="tw:text-sm tw:text-ink-soft">{t("privacy")}</p>
              <SubmitButton>{t("send")}</SubmitButton>
            </Form>
          </>
        )
      }
    </TokenPage>
  );
}
