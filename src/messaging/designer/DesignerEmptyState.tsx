/*
 * Fills the canvas of a document that has no blocks of its own, with wording for a design or for
 * content and buttons for the ways to begin. The basics button is there for anyone who can edit,
 * while the template and Orin buttons appear if their callbacks are passed. In read-only use it
 * returns early with text and no buttons.
 */
import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";
import { EmptyState } from "@/kit/status/EmptyState";
import type { DesignMode } from "../design-document";

interface DesignerEmptyStateProps {
  kind?: DesignMode;
  readOnly: boolean;
  onStartFromTemplate?: () => void;
  /**
   * Its button is primary when there is no template button, and tertiary beside one.
   */
  onAskOrin?: () => void;
  onStartWithBasics: () => void;
}

export function DesignerEmptyState(props: DesignerEmptyStateProps) {
  const { kind = "content", readOnly, onStartFromTemplate, onAskOrin, onStartWithBasics } = props;
  const { t } = useTranslation("emailDesigner", { keyPrefix: "empty" });
  const look = "tw:mx-6 tw:my-2.5 tw:rounded-card tw:bg-surface tw:font-sans";
  if (readOnly) return <EmptyState className={look} title={t("readOnlyTitle")} description={t("readOnlyBody")} />;
  return (
    <EmptyState
      className={look}
      title={t(kind === "design" ? "designTitle" : "title")}
      description={t(kind === "design" ? "designBody" : "body")}
      actions={
        <>
          {onStartFromTemplate && <Button onClick={onStartFromTemplate}>{t("fromTemplate")}</Button>}
          {onAskOrin && (
            <Button variant={onStartFromTemplate ? "tertiary" : "primary"} onClick={onAskOrin}>
              {t("askOrin")}
            </Button>
          )}
          <Button variant="tertiary" onClick={onStartWithBasics}>
            {t("basics")}
          </Button>
        </>
      }
    />
  );
}
