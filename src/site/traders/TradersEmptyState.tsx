/*
 * Fills a traders tab that has no rows, with texts chosen by the tab and by whether applications
 * are open. It keeps no state: each button calls back to the parent, and none is shown to someone
 * who may not manage.
 */
import { Button } from "@/kit/actions/Button";
import { EmptyState } from "@/kit/status/EmptyState";
import { useVendorLabels } from "../useTraderLabels";

interface TradersEmptyStateProps {
  view: "applications" | "pitches";
  canManage: boolean;
  /**
   * While applications are open, both tabs share one description; otherwise each has its own.
   */
  applicationsOpen: boolean;
  /**
   * Counts only while applications are closed, as there is nothing to open after that.
   */
  mayOpen: boolean;
  onOpen: () => void;
  onAdd: () => void;
  onSetUp: () => void;
}

export function TradersEmptyState(props: TradersEmptyStateProps) {
  const { view, canManage, applicationsOpen, mayOpen, onOpen, onAdd, onSetUp } = props;
  const { t } = useVendorLabels();
  return (
    <EmptyState
      iconName="basket"
      title={t(`empty.${view}.title`)}
      description={t(applicationsOpen ? "empty.openBody" : `empty.${view}.body`)}
      actions={
        canManage && (
          <>
            {!applicationsOpen && mayOpen && (
              <Button data-confirms onClick={onOpen}>
                {t("applications.openAction")}
              </Button>
            )}
            <Button variant="tertiary" onClick={onAdd}>
              {t("actions.addTrader")}
            </Button>
            <Button variant="tertiary" onClick={onSetUp}>
              {t("actions.setUpFees")}
            </Button>
          </>
        )
      }
    />
  );
}
