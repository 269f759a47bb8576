/*
 * Edits one design beside a live preview of its ticket. The stored design seeds a form with its
 * name, document and version, and the preview reads the form's current values, so changes are
 * drawn before they are saved. Saving sends the whole draft, unless validation finds a problem
 * that blocks it. Making the design the default is a write of its own that doesn't go through the
 * form.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { failureStatus } from "@/kernel/api/failures";
import { Form } from "@/kernel/form/Form";
import { useIsFormOpen } from "@/kernel/form/open-forms";
import { SaveBar } from "@/kernel/form/SaveBar";
import { useWrite } from "@/kernel/form/useWrite";
import { EventPicker } from "@/kernel/pickers/EventPicker";
import { Button } from "@/kit/actions/Button";
import { Badge } from "@/kit/badges/Badge";
import { StaffOnlyBadge } from "@/kit/badges/StaffOnlyBadge";
import { TextField } from "@/kit/form/TextField";
import { useForm } from "@/kit/form/useForm";
import { Card } from "@/kit/layout/Card";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { Callout } from "@/kit/status/Callout";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { ticketDesignerWalkthrough } from "@/kit/walkthrough/definitions/tickets";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { designQuery, designsAddress, saveDesign, type DesignDraft, type TicketDesign } from "../ticket-design-service";
import { BLOCKING_PROBLEMS, designProblems } from "./design-problems";
import { DesignFacts } from "./DesignFacts";
import { DesignPanels } from "./panels/DesignPanels";
import { TicketPdfPreview } from "./TicketPdfPreview";
import { useMakeDefault } from "./useMakeDefault";
import { useTicketDesignPreview } from "./useTicketDesignPreview";

interface Props {
  brandId: string;
  designId: string;
  showStaffOnlyBadge: boolean;
}

export function TicketDesigner({ brandId, designId, showStaffOnlyBadge }: Props) {
  const { t } = useTranslation("ticketDesigner");
  const design = useQuery(designQuery(brandId, designId));
  const isFormOpen = useIsFormOpen();
  // What somebody types stays when a colleague deletes the design: saving then says why it can't be done.
  const isGone = failureStatus(design.error) === 404 && !isFormOpen;
  // The draft's `version` is that of the stored record as the form got it. It is not the `version`
  // inside the document, which is 1 in every normalized document.
  const save = useWrite({
    write: (draft: DesignDraft, attempt) => saveDesign(brandId, designId, draft, attempt),
    refreshes: { brandId },
    success: t("details.saved"),
    failure: t("details.saveFailed"),
  });
  // Only blocking problems stop a save; the others appear as warnings beside the preview. The
  // first match is reported, in the order of `designProblems`: a design with no ticket block and a
  // bad link is told about the ticket first, and about the link once that is put right. Without a
  // match the message is undefined, which counts as no error.
  function validate({ document }: DesignDraft) {
    const problem = designProblems(document).find((name) => BLOCKING_PROBLEMS.includes(name));
    return { document: problem && t(`problems.${problem}`) };
  }
  useWalkthrough(ticketDesignerWalkthrough, { enabled: !!design.data });

  // The staff badge takes the place of the default badge, so staff-only viewing hides the latter
  // here. The title comes from the stored design and not from the draft, and falls back to the
  // library's title while there is no name to show. The draft's place includes the design's id,
  // which keeps the drafts of two designs apart.
  return (
    <DashboardSectionShell
      title={design.data?.name || t("library.title")}
      back={{ to: designsAddress(brandId), label: t("details.back") }}
      badge={
        showStaffOnlyBadge ? (
          <StaffOnlyBadge />
        ) : (
          design.data?.isDefault && <Badge variant="success" text={t("library.default")} />
        )
      }
      walkthroughId="ticket-designer-intro"
    >
      {isGone ? (
        <EmptyState iconName="ticket" title={t("details.notFound")} />
      ) : (
        <LoadState of={design} failedTitle={t("details.loadFailed")}>
          {(stored) => (
            <Form
              aria-label={stored.name}
              draftPlace={`ticket-design/${stored.id}`}
              initialValues={{ name: stored.name, document: stored.document, version: stored.version }}
              validate={validate}
              onSubmit={save}
            >
              <div className="tw:grid tw:grid-cols-1 tw:items-start tw:gap-4 tw:lg:grid-cols-2">
                <div className="tw:flex tw:flex-col tw:gap-4">
                  <DesignPanels brandId={brandId} />
                  <Details brandId={brandId} design={stored} />
                </div>
                <LivePreview brandId={brandId} />
              </div>
              <SaveBar />
            </Form>
          )}
        </LoadState>
      )}
    </DashboardSectionShell>
  );
}

/**
 * Has to be rendered inside the form, because the name field is tied to the draft by its `name`.
 * Everything else here comes from the stored design, so the facts and the default button don't
 * follow what is being typed.
 */
function Details({ brandId, design }: { brandId: string; design: TicketDesign }) {
  const { t } = useTranslation("ticketDesigner", { keyPrefix: "details" });
  const makeDefault = useMakeDefault(brandId);
  return (
    <Card
      title={t("title")}
      subtitle={design.isDefault && t("default")}
      data-walkthrough="ticket-designer-save"
      contentClassName="tw:flex tw:flex-col tw:gap-3"
      rightAction={
        !design.isDefault && (
          <Button
            variant="tertiary"
            size="sm"
            data-confirms
            isLoading={makeDefault.isPending}
            onClick={() => makeDefault.start(design)}
          >
            {t("makeDefault")}
          </Button>
        )
      }
    >
      <TextField name="name" label={t("name")} required maxLength={160} />
      <DesignFacts design={design} />
    </Card>
  );
}

/**
 * Reads the draft through `useForm`, so it too must stay inside the form.
 */
function LivePreview({ brandId }: { brandId: string }) {
  const { t } = useTranslation("ticketDesigner");
  const { document } = useForm<DesignDraft>().values;
  // Null stands for no chosen event. The picker itself works with an empty string, so the value is
  // converted both ways.
  const [eventId, setEventId] = useState<string | null>(null);
  const preview = useTicketDesignPreview(brandId, document, eventId);
  // Whether the ticket runs over its page is known only from the drawn PDF, so it is added here
  // and can't block a save. Until there is a PDF the count is taken as 1 and no warning shows; a
  // PDF of 2 pages adds "pageOverflow" after the document's own problems.
  const problems = [...designProblems(document), ...((preview.pdf?.pageCount ?? 1) > 1 ? ["pageOverflow"] : [])];
  return (
    <Card
      aria-label={t("preview.title")}
      data-walkthrough="ticket-designer-preview"
      className="tw:lg:sticky tw:lg:top-[calc(var(--sticky-top,0px)+1rem)]"
      contentClassName="tw:flex tw:flex-col tw:gap-3"
    >
      <EventPicker
        brandId={brandId}
        ariaLabel={t("preview.event")}
        placeholder={t("preview.event")}
        isClearable
        value={eventId ?? ""}
        onChange={(id) => setEventId(id || null)}
      />
      <TicketPdfPreview {...preview} height="min(760px, 58vh)" note={t("preview.note")} />
      {problems.length > 0 && (
        <Callout iconName="warning">
          <p className="tw:font-semibold">{t("problems.title")}</p>
          <ul className="tw:list-disc tw:pl-4">
            {problems.map((name) => (
              <li key={name}>{t(`problems.${name}`)}</li>
            ))}
          </ul>
        </Callout>
      )}
    </Card>
  );
}
