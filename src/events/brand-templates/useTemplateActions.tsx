/*
 * Builds the row buttons for shared event templates and keeps the dialog that those buttons can
 * open. actionsOf turns a template's status, its availableTransitions and the user's role into
 * buttons; a click opens the public page, opens a view through the open state, or starts a write.
 * Submit, withdraw and review are separate writes that refresh the same reads. The caller has to
 * render dialogs as well as the buttons, because the confirmations of the three writes are drawn
 * there too.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { ReasonDialog } from "@/kernel/form/ReasonDialog";
import { useWrite } from "@/kernel/form/useWrite";
import { useMay } from "@/kernel/roles/useMay";
import type { RowAction } from "@/kit/table/RowActions";
import { usePublicPage } from "../series/usePublicPage";
import { moveTemplate, reviewTemplate, templateReads, type Review, type SharedTemplate } from "./brand-templates";
import { TemplateFormDialog } from "./TemplateFormDialog";
import { TemplateHistoryDialog } from "./TemplateHistoryDialog";

type View = "form" | "history" | "reject" | "deprecate";

/** The buttons of a template's row, and the dialogs that they open. The server says which moves are allowed. */
export function useTemplateActions(brandId: string, templates: SharedTemplate[] = []) {
  const { t } = useTranslation("eventTemplates");
  const isReviewer = useMay("staff");
  const openPage = usePublicPage();
  // Keeps which dialog is open and the template as it was when clicked. One value holds both, so
  // at most one view is open at a time.
  const [open, setOpen] = useState<{ view: View; template?: SharedTemplate }>();
  const refreshes = templateReads(brandId);

  const submit = useWrite({
    write: (template: SharedTemplate, attempt) => moveTemplate(brandId, template, "submit", attempt),
    refreshes,
    success: t("submitConfirm.done"),
    confirm: ({ title }) => ({
      title: t("submitConfirm.title", { title }),
      message: t("submitConfirm.message"),
      confirmLabel: t("submitConfirm.confirm"),
    }),
  });
  const withdraw = useWrite({
    write: (template: SharedTemplate, attempt) => moveTemplate(brandId, template, "withdraw", attempt),
    refreshes,
    success: t("withdrawConfirm.done"),
    failure: t("withdrawConfirm.failed"),
    // Withdrawing a published template gets its own message and the danger tone; from another
    // status the plain message is used.
    confirm: ({ title, status }) => ({
      title: t("withdrawConfirm.title", { title }),
      message: t(status === "published" ? "withdrawConfirm.messagePublished" : "withdrawConfirm.message"),
      confirmLabel: t("withdrawConfirm.confirm"),
      tone: status === "published" ? "danger" : undefined,
    }),
  });
  const review = useWrite({
    write: (decided: Review, attempt) => reviewTemplate(brandId, decided, attempt),
    refreshes,
    // The key follows the decision: "publish" gives review.publishDone.
    success: (_, { decision }) => t(`review.${decision}Done`),
    // Only publishing is asked about here: rejecting and deprecating come from ReasonDialog, where
    // the user has already confirmed and given a reason.
    confirm: ({ decision, template: { title } }) =>
      decision === "publish"
        ? {
            title: t("review.publishTitle", { title }),
            message: t("review.publishMessage"),
            confirmLabel: t("review.publishConfirm"),
          }
        : undefined,
  });

  function actionsOf(template: SharedTemplate): RowAction<SharedTemplate>[] {
    const { status, publicPath, availableTransitions } = template;
    const may = (target: string) => availableTransitions.includes(target);
    const show = (view: View) => () => setOpen({ view, template });
    // One pending submit or withdrawal disables both buttons on every row, since the hook holds a
    // single pair of writes for all templates.
    const isMoving = submit.isPending || withdraw.isPending;
    const buttons: [isOffered: boolean, key: string, onClick: () => unknown, disabled?: boolean][] = [
      [!!publicPath, "list.viewPage", () => openPage(publicPath)],
      [true, "list.history", show("history")],
      [status === "draft", "common:edit", show("form")],
      [may("in_review"), "list.submit", () => submit.start(template), isMoving],
      [status !== "draft" && may("draft"), "list.withdraw", () => withdraw.start(template), isMoving],
      [isReviewer && may("deprecated"), "review.deprecate", show("deprecate"), review.isPending],
      [isReviewer && status === "in_review", "review.reject", show("reject"), review.isPending],
      [
        isReviewer && may("published"),
        "review.publish",
        () => review.start({ template, decision: "publish" }),
        review.isPending,
      ],
    ];
    return buttons
      .filter(([isOffered]) => isOffered)
      .map(([, key, onClick, disabled]) => ({ type: "button", content: t(key), onClick, buttonProps: { disabled } }));
  }

  const { view } = open ?? {};
  // Takes the template afresh from the list, so that an open dialog follows a refresh; the clicked
  // copy stands in when the list no longer has it. After share there is no template at all, and
  // the form opens without one.
  const template = templates.find(({ id }) => id === open?.template?.id) ?? open?.template;
  const onClose = () => setOpen(undefined);
  const dialogs = (
    <>
      {view === "form" && <TemplateFormDialog {...{ brandId, template, onClose }} />}
      {view === "history" && template && <TemplateHistoryDialog {...{ brandId, template, onClose }} />}
      {(view === "reject" || view === "deprecate") && template && (
        <ReasonDialog
          title={t(`review.${view}Title`, { title: template.title })}
          label={t("review.reasonLabel")}
          hint={t(`review.${view}ReasonHint`)}
          placeholder={t(`review.${view}ReasonPlaceholder`)}
          confirmLabel={t(`review.${view}Confirm`)}
          tone="danger"
          onConfirm={(reason) => review({ template, decision: view, reason })}
          onClose={onClose}
        />
      )}
      {submit.dialog}
      {withdraw.dialog}
      {review.dialog}
    </>
  );
  return { actionsOf, dialogs, share: () => setOpen({ view: "form" }) };
}
