import type { ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";
import { RouteLeavingGuard, type RouteLeavingGuardProps } from "@/kit/dialogs/RouteLeavingGuard";
import { useForm } from "@/kit/form/useForm";
import { FormFailure, SubmitButton } from "./Form";
import { useCountedForm } from "./open-forms";

interface SaveBarProps extends Pick<RouteLeavingGuardProps, "recordParams" | "routerWillLeave"> {
  /** "Save changes" by default. */
  saveLabel?: ReactNode;
  /** Further buttons, before the one that saves. */
  children?: ReactNode;
  walkthroughId?: string;
  /** False once the record takes no more changes, which the page says itself: what was typed can only be discarded. */
  canSave?: boolean;
}

/** The last child of a page's `Form`. It shows once something has changed, and asks before the page is left. */
export function SaveBar(props: SaveBarProps) {
  const { saveLabel, children, walkthroughId, canSave = true, recordParams, routerWillLeave } = props;
  const { t } = useTranslation();
  const { isDirty, isSubmitting, hasErrors, reset } = useForm();
  useCountedForm(isDirty);
  if (!isDirty) return null;
  return (
    <div
      data-save-bar
      data-walkthrough={walkthroughId}
      className="tw:sticky tw:bottom-3 tw:z-(--z-sticky) tw:flex tw:flex-col tw:gap-2.5 tw:rounded-card tw:bg-surface tw:px-3 tw:py-2.5 tw:shadow-floating"
    >
      <FormFailure isSaid={!canSave} />
      <div className="tw:flex tw:flex-wrap tw:items-center tw:justify-end tw:gap-2">
        <output className="tw:grow tw:pl-1 tw:text-sm tw:text-ink-soft">
          {hasErrors ? <span className="tw:text-danger">{t("form.checkFields")}</span> : t("form.unsaved")}
        </output>
        <div className="tw:flex tw:flex-wrap tw:justify-end tw:gap-2">
          <Button variant="ghost" disabled={isSubmitting} onClick={reset}>
            {t("form.discard")}
          </Button>
          {children}
          {canSave && <SubmitButton>{saveLabel ?? t("saveChanges")}</SubmitButton>}
        </div>
      </div>
      {/* A submit may itself lead to another page. */}
      <RouteLeavingGuard
        recordParams={recordParams}
        routerWillLeave={(next) => isSubmitting || !!routerWillLeave?.(next)}
      />
    </div>
  );
}
