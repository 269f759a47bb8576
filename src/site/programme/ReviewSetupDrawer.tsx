/*
 * Shows a drawer for setting up how an event's applications are reviewed: the forms that bring
 * them in, the people who score them, and the settings for reviewing. A single query loads all
 * three, and each section gets its part as props. Changes to reviewers and settings go through the
 * shared review actions, while the forms section copies addresses and leads to the page where
 * forms are made.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useNavigate } from "react-router";
import { FormDialog } from "@/kernel/form/FormDialog";
import { Form, SubmitButton } from "@/kernel/form/Form";
import { parse } from "@/kernel/api/record";
import { useMay } from "@/kernel/roles/useMay";
import { Button } from "@/kit/actions/Button";
import { copyAndTell } from "@/kit/actions/copy-text";
import { Drawer } from "@/kit/dialogs/Drawer";
import { RecordList, RecordRow } from "@/kit/display/RecordList";
import { TextAreaField, ToggleField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { Icon } from "@/kit/icons/Icon";
import { Card } from "@/kit/layout/Card";
import { LoadState } from "@/kit/status/LoadState";
import { isValidEmail } from "@/kit/values/email-address";
import { useSectionLabels } from "@/workspace/useSectionLabels";
import { reviewSetupQuery, ReviewSettings, type Reviewer, type ReviewSetup } from "./applications";
import { useCfpReviewActions } from "./useApplicationActions";

interface ReviewSetupDrawerProps {
  eventId: string;
  onClose: () => void;
}

/** How people apply, and who scores what they send. */
export function ReviewSetupDrawer({ eventId, onClose }: ReviewSetupDrawerProps) {
  const { t } = useSectionLabels("eventApplications");
  // The sections don't load anything themselves; they are rendered from this answer, so they show
  // the same state of the set-up.
  const setup = useQuery(reviewSetupQuery(eventId));
  return (
    <Drawer open title={t("setup.title")} panelClassName="tw:w-[560px]" onClose={onClose}>
      <LoadState of={setup}>
        {({ forms, settings, reviewers }) => (
          <div className="tw:flex tw:flex-col tw:gap-5">
            <Forms eventId={eventId} forms={forms} />
            <Reviewers eventId={eventId} reviewers={reviewers} />
            <Settings eventId={eventId} settings={settings} />
          </div>
        )}
      </LoadState>
    </Drawer>
  );
}

function Forms({ eventId, forms }: { eventId: string; forms: ReviewSetup["forms"] }) {
  const { t } = useSectionLabels("eventApplications");
  // Guards just the button that leads to the event's forms. The list and the copying of a form's
  // address don't depend on it.
  const managesEvent = useMay("event.manage");
  // The button's handler discards what navigating returns, as the copy button does with its own
  // call, so nothing here waits for either.
  const navigate = useNavigate();
  return (
    <Card title={t("setup.forms")} contentClassName="tw:flex tw:flex-col tw:gap-3">
      <p className="tw:text-ink-soft">{t(forms.length ? "setup.formsHint" : "setup.noForms")}</p>
      <RecordList>
        {forms.map(({ id, title, url, answers }) => (
          <RecordRow key={id} title={title} notes={t("setup.answers", { count: answers })}>
            <Button
              size="sm"
              variant="tertiary"
              startIcon={<Icon name="copy" />}
              onClick={() => void copyAndTell(url, t("setup.formCopied"))}
            >
              {t("setup.copyForm")}
            </Button>
          </RecordRow>
        ))}
      </RecordList>
      {managesEvent && (
        <Button size="sm" variant="tertiary" fitContent onClick={() => void navigate(`/event/${eventId}/forms`)}>
          {t("setup.makeForm")}
        </Button>
      )}
    </Card>
  );
}

function Reviewers({ eventId, reviewers }: { eventId: string; reviewers: Reviewer[] }) {
  const { t, format } = useSectionLabels("eventApplications");
  // Adding is called by the form dialog, which gets its result back. The other three are started
  // from a row's menu with the whole reviewer. Removing also brings a dialog of its own, which has
  // to be rendered at the end of the card for its question to appear.
  const { addReviewer, removeReviewer, sendLink, stopLink } = useCfpReviewActions(eventId);
  // The dialog is mounted only while this is true, so it opens with an empty name and email each
  // time.
  const [isAdding, setAdding] = useState(false);
  // Tells three cases apart: no link, a link with a last day, and a link without one. The missing
  // link has to be ruled out first, because the end is read from it. A link whose end is null
  // reads as working, with no date.
  function linkText({ link }: Reviewer): string {
    if (!link) return t("setup.noLink");
    return link.endsAt ? t("setup.linkUntil", { date: format.day(link.endsAt) }) : t("setup.linkWorks");
  }
  // Stopping a link is offered only while the reviewer has one, whereas sending is offered either
  // way. The email is trimmed before it is checked and again when it is sent, so spaces around a
  // valid address neither fail the check nor reach the server.
  return (
    <Card
      title={t("setup.reviewers")}
      rightAction={
        <Button size="sm" variant="tertiary" startIcon={<Icon name="plus" />} onClick={() => setAdding(true)}>
          {t("setup.addReviewer")}
        </Button>
      }
    >
      {reviewers.length ? (
        <RecordList>
          {reviewers.map((reviewer) => (
            <RecordRow
              key={reviewer.id}
              isStacked
              title={reviewer.name}
              notes={[
                reviewer.email,
                `${t("setup.scored", { scored: reviewer.scored, total: reviewer.open })} · ${linkText(reviewer)}`,
              ]}
              rowMenu={[
                { label: t("setup.sendLink"), startIcon: "send", onClick: () => sendLink.start(reviewer) },
                reviewer.link && { label: t("setup.stopLink"), onClick: () => stopLink.start(reviewer) },
                { label: t("actions.remove"), variant: "danger", onClick: () => removeReviewer.start(reviewer) },
              ]}
            />
          ))}
        </RecordList>
      ) : (
        <p className="tw:text-ink-soft">{t("setup.noReviewers")}</p>
      )}
      {isAdding && (
        <FormDialog
          size="sm"
          title={t("setup.addReviewer")}
          submitLabel={t("setup.addReviewer")}
          initialValues={{ name: "", email: "" }}
          onSubmit={({ name, email }) => addReviewer({ name: name.trim(), email: email.trim() })}
          onClose={() => setAdding(false)}
        >
          <TextField name="name" label={t("setup.name")} maxLength={120} required isFirst />
          <TextField
            name="email"
            type="email"
            label={t("setup.email")}
            maxLength={255}
            required
            check={(typed) => !isValidEmail(typed.trim()) && t("setup.invalidEmail")}
          />
        </FormDialog>
      )}
      {removeReviewer.dialog}
    </Card>
  );
}

/**
 * The form starts from the whole settings record. Its version has no field of its own but is among
 * the values, next to the guide and the choice to hide names.
 */
function Settings({ eventId, settings }: { eventId: string; settings: ReviewSettings }) {
  const { t } = useSectionLabels("eventApplications");
  // Handed to the form as it is, so it receives the form's values directly.
  const save = useCfpReviewActions(eventId).settings;
  // The draft place contains the event's id, which keeps the drafts of two events apart. A copy
  // that the form hands over is parsed as settings before its values are used. Saving stays
  // disabled until something differs from the first values.
  return (
    <Card>
      <Form
        draftPlace={`review-settings/${eventId}`}
        initialValues={settings}
        valuesOf={(copy) => parse(ReviewSettings, copy)}
        onSubmit={save}
      >
        {({ isDirty }) => (
          <>
            <ToggleField name="hideNames" label={t("setup.hideNames")} hint={t("setup.hideNamesHint")} />
            <TextAreaField
              name="guide"
              label={t("setup.guide")}
              hint={t("setup.guideHint")}
              rows={4}
              maxLength={2000}
            />
            <SubmitButton disabled={!isDirty}>{t("actions.save")}</SubmitButton>
          </>
        )}
      </Form>
    </Card>
  );
}
