import { useState } from "react";
import { linkClient } from "@/kernel/api/api-client";
import { Button } from "@/kit/actions/Button";
import { StatusBadge } from "@/kit/badges/StatusBadge";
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
  const [answered, setAnswered] = useState<RequestedFile>();
  const send = useLinkAction({
    link: organisationLinkQuery(token),
    failure: errorMessage,
    unclear: t("common:linkPages.unclear"),
    write({ request, file, expiresOn }: { request: RequestedFile; file: File; expiresOn: string }, attempt) {
      const form = new FormData();
      form.append("file", file);
      if (expiresOn) form.append("expires_on", expiresOn);
      return linkClient.post(`${organisationLinkPath(token)}/files/${request.id}`, form, attempt);
    },
    success: t("page.sent"),
  });
  return (
    <Card title={t("page.title")} subtitle={t("page.intro")}>
      <ul className="tw:divide-y tw:divide-line tw:border-y tw:border-line">
        {data.requests.map((request) => (
          <li key={request.id} className="tw:flex tw:flex-wrap tw:items-start tw:justify-between tw:gap-3 tw:py-3">
            <RequestLines request={request} />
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
          </li>
        ))}
      </ul>
      <SendFileDialog
        isOpen={!!answered}
        title={answered?.title ?? ""}
        onSend={(sent) => send({ request: answered!, ...sent })}
        onClose={() => setAnswered(undefined)}
      />
    </Card>
  );
}

function RequestLines({ request }: { request: RequestedFile }) {
  const { t, dateTimeLabel, moneyLabel } = useFileRequestLabels();
  const { title, details, minimumCover, currency, status, dueAt, reason, files } = request;
  const wishes = [
    minimumCover !== null && t("drawer.cover", { amount: moneyLabel(minimumCover, currency) }),
    dueAt && t("drawer.due", { when: dateTimeLabel(dueAt) }),
  ];
  return (
    <div className="tw:flex tw:min-w-48 tw:flex-1 tw:flex-col tw:gap-1 tw:text-sm tw:wrap-anywhere tw:text-ink-soft">
      <p className="tw:flex tw:flex-wrap tw:items-center tw:gap-2 tw:text-base tw:font-medium tw:text-ink">
        {title}
        <StatusBadge
          size="small"
          status={status}
          texts="eventFileRequests:page.status"
          exceptions={{ received: "orin" }}
        />
      </p>
      <p className="tw:whitespace-pre-line tw:empty:hidden">{details}</p>
      <p className="tw:empty:hidden">{wishes.filter(Boolean).join(" · ")}</p>
      {reason && <p className="tw:text-ink">{t("page.reason", { reason })}</p>}
      <p className="tw:empty:hidden">{files.map(({ name }) => name).join(comma())}</p>
    </div>
  );
}
