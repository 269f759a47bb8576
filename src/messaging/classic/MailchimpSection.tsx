/*
 * Connects an event or a brand to Mailchimp and stores which list its buyers are added to. One
 * query tells whether an account is connected and which lists it has. Connecting leads to an
 * outside consent page, whose address the API supplies, and the outcome comes back as the
 * `mailchimp` return value, shown as a toast. The chosen list is saved through the function that
 * the caller passes in, so this section doesn't know where the setting is kept.
 */
import { queryOptions, useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { useLocation } from "react-router";
import { apiClient } from "@/kernel/api/api-client";
import { readPage } from "@/kernel/api/page";
import { contentOf, flag, id, parse, readAnswer, record, text, UnreadableAnswer } from "@/kernel/api/record";
import { keyOfPath } from "@/kernel/cache/refresh";
import { Form } from "@/kernel/form/Form";
import { SaveBar } from "@/kernel/form/SaveBar";
import { useWrite } from "@/kernel/form/useWrite";
import { shareableAddressOf } from "@/kernel/shareable-address";
import { useOutsideConsent } from "@/kernel/useOutsideConsent";
import { Button } from "@/kit/actions/Button";
import { Badge } from "@/kit/badges/Badge";
import { SelectField } from "@/kit/form/fields";
import { showToast } from "@/kit/popups/toast";
import { LoadState } from "@/kit/status/LoadState";
import type { Origin } from "../email-template-service";
import { relationshipOf } from "./origin";

/** Without any list in it, the answer is that of an account that isn't connected. */
function readMailchimpAccount(body: unknown) {
  // Parsed outside the try, so a failure here reaches the query as an error instead of passing for
  // an account without lists.
  const { connected } = parse(record({ connected: flag }), contentOf(body));
  try {
    return { connected, lists: readPage(record({ id, name: text }), body, "lists").rows };
  } catch (failure) {
    // An answer without readable lists is a normal state. Other failures are thrown on, so that
    // they show up as a failed load and not as "not connected".
    if (failure instanceof UnreadableAnswer) return { connected, lists: [] };
    throw failure;
  }
}

const mailchimpQuery = (path: string) =>
  queryOptions({
    queryKey: keyOfPath(path),
    // The signal lets the query cancel its request when the result is no longer needed.
    queryFn: async ({ signal }) => readMailchimpAccount((await apiClient.get(path, { signal })).data),
  });

async function consentAddressOf({ type, id }: Origin, returnPath: string) {
  // The return address is built from the path the user is on, so consent leads back to the page
  // that shows this section and can report the outcome.
  const data = { id, return_uri: shareableAddressOf(returnPath), provider: "mailchimp", type };
  // Brands have an endpoint of their own; other origins share the second one, with `type` in the
  // data telling them apart.
  const answer = await apiClient.post(type === "brand" ? "brand_connect_account" : "connect_account", { data });
  return readAnswer(record({ redirectUri: text }), answer).redirectUri;
}

interface MailchimpSectionProps {
  origin: Origin;
  /** The list that buyers are added to; "" for none. */
  mailchimpListId: string;
  updateFunc: (settings: { mailchimpListId: string }) => Promise<unknown>;
}

export function MailchimpSection({ origin, mailchimpListId, updateFunc }: MailchimpSectionProps) {
  const { t } = useTranslation("marketing", { keyPrefix: "mailchimp" });
  const { pathname } = useLocation();
  const account = useQuery(mailchimpQuery(relationshipOf(origin, "mailchimp_lists/")));
  // The form has a single field, named like the setting, so its values can go to `updateFunc`
  // unchanged.
  const save = useWrite({ write: updateFunc, success: t("saved") });
  const consent = useOutsideConsent({
    // Three outcomes are told apart on return: "connected" is a success, "declined" has its own
    // message, and another value counts as a failure.
    address: () => consentAddressOf(origin, pathname),
    failure: t("failed"),
    returns: ["mailchimp"],
    onReturn({ mailchimp }) {
      if (mailchimp === "connected") showToast(t("nowConnected"));
      else showToast(mailchimp === "declined" ? t("declined") : t("failed"), "error");
    },
  });
  return (
    <LoadState of={account}>
      {({ connected, lists }) => {
        // Lists alone prove a connection, since an answer may bring them without the flag. One
        // list and no flag gives true. The flag with no lists gives true as well, and the form
        // then shows the hint that there are none.
        const isConnected = connected || lists.length > 0;
        return (
          <div className="tw:flex tw:max-w-2xl tw:flex-col tw:gap-4">
            <p className="tw:text-ink-soft">{t("intro")}</p>
            <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-3">
              {isConnected && <Badge text={t("connected")} variant="success" />}
              <Button variant="tertiary" fitContent isLoading={consent.isLeaving} onClick={() => consent.leave()}>
                {isConnected ? t("reconnect") : t("connect")}
              </Button>
            </div>
            {isConnected && (
              <Form draftName={false} initialValues={{ mailchimpListId }} onSubmit={save}>
                <SelectField
                  name="mailchimpListId"
                  label={t("list")}
                  placeholder={t("noList")}
                  hint={!lists.length && t("noLists")}
                  options={lists.map((each) => ({ value: each.id, label: each.name }))}
                  isClearable
                />
                <SaveBar />
              </Form>
            )}
          </div>
        );
      }}
    </LoadState>
  );
}
