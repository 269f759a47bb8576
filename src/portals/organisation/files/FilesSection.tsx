/*
 * Lists the files that the event team has asked for and lets the organisation send one for each
 * request. Pressing a row's button stores that request in state, which opens the one dialog shared
 * by all rows; the dialog's file and expiry date are then joined with the request and uploaded.
 * RequestRow lays out a single request and takes the button as its children, so the decision
 * whether sending is possible stays in FilesSection. The button is missing on a closed page and
 * for accepted requests, while other statuses keep it, even if files are already there.
 */
import { useState, type ReactNode } from "react";
import { linkClient } from "@/kernel/api/api-client";
import { Button } from "@/kit/actions/Button";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { RecordList, RecordRow } from "@/kit/display/RecordList";
import { Card } from "@/kit/layout/Card";
import { useFileRequestLabels } from "@/site/useEquipmentLabels";
import { labelled } from "@/kit/values/labelled";
import { comma } from "@/kit/values/sentences";
import { laterDialog } from "../../later-dialog";
import { useLinkAction } from "../../useLinkAction";
import { organisationLinkPath, organisationLinkQuery } from "../organisation-link";
import type { OrganisationSectionProps } from "../sections";
import type { FilesData, RequestedFile } from "./requested-files";

const SendFileDialog = laterDialog(async () => (await import("./SendFileDialog")).SendFileDialog);

/** What the event team asks the organisation to send. */
export function FilesSection({ token, data, closed }: OrganisationSectionProps<FilesData>) {
  const { t, errorMessage } = useFileRequestLabels();
  // Holds the request being answered and doubles as the dialog's open flag, with undefined for
  // closed. The non-null assertion in onSend relies on this: the dialog is open only while a
  // request is set.
  const [answered, setAnswered] = useState<RequestedFile>();
  const send = useLinkAction({
    link: organisationLinkQuery(token),
    failure: errorMessage,
    write({ request, file, expiresOn }: { request: RequestedFile; file: File; expiresOn: string }, attempt) {
      // A file cannot travel in a JSON body, so the upload is built as form data with the fields
      // "file" and "expires_on".
      const form = new FormData();
      form.append("file", file);
      // Without a date the field is left out, so the server does not get a blank one to read as a
      // date.
      if (expiresOn) form.append("expires_on", expiresOn);
      return linkClient.post(`${organisationLinkPath(token)}/files/${request.id}`, form, attempt);
    },
    success: t("page.sent"),
  });
  return (
    <Card title={t("page.title")} subtitle={t("page.intro")}>
      <RecordList>
        {data.requests.map((request) => (
          <RequestRow key={request.id} request={request}>
            {!closed && request.status !== "accepted" && (
              <Button
                size="sm"
                variant="tertiary"
                aria-label={labelled(t("page.send"), request.title)}
                onClick={() => setAnswered(request)}
              >
                {t("page.send")}
              </Button>
            )}
          </RequestRow>
        ))}
      </RecordList>
      <SendFileDialog
        isOpen={!!answered}
        title={answered?.title ?? ""}
        onSend={(sent) => send({ request: answered!, ...sent })}
        onClose={() => setAnswered(undefined)}
      />
    </Card>
  );
}

function RequestRow({ request, children }: { request: RequestedFile; children: ReactNode }) {
  const { t, dateTimeLabel, moneyLabel } = useFileRequestLabels();
  const { title, details, minimumCover, currency, status, dueAt, reason, files } = request;
  // Cover is compared with null, so a minimum of 0 would still be shown, while a missing due date
  // drops out by being falsy. The filter below removes what does not apply: with a due date alone,
  // the line has no separator.
  const wishes = [
    minimumCover !== null && t("drawer.cover", { amount: moneyLabel(minimumCover, currency) }),
    dueAt && t("drawer.due", { when: dateTimeLabel(dueAt) }),
  ];
  return (
    <RecordRow
      isStacked
      title={title}
      notes={[
        details ? <span className="tw:whitespace-pre-line">{details}</span> : null,
        wishes.filter(Boolean).join(" · "),
        reason ? <span className="tw:text-ink">{t("page.reason", { reason })}</span> : null,
        files.map(({ name }) => name).join(comma()),
      ]}
    >
      <StatusBadge
        size="small"
        status={status}
        texts="eventFileRequests:page.status"
        exceptions={{ received: "orin" }}
      />
      {children}
    </RecordRow>
  );
}
