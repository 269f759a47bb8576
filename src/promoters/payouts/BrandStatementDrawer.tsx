/*
 * Shows one statement of a brand in a drawer, with a footer from which it can be cancelled. The
 * drawer and the cancel dialog share one path, so both work on the same record. Closing is left to
 * the parent, which also gets the call when the statement turns out to be gone.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { refresh } from "@/kernel/cache/refresh";
import { Button } from "@/kit/actions/Button";
import { commissionPath, type CommissionTenant } from "../commission-paths";
import type { CommissionStatement } from "./statement-records";
import { StatementDrawer } from "./StatementDrawer";
import { CancelStatementDialog } from "./CancelStatementDialog";

interface BrandStatementDrawerProps {
  brand: CommissionTenant;
  statementId: string;
  onClose: () => void;
}

export function BrandStatementDrawer({ brand, statementId, onClose }: BrandStatementDrawerProps) {
  const { t } = useTranslation("promoterCommission");
  // Also keeps the footer in place: a reread statement may no longer be cancellable, and without
  // this flag the open dialog would vanish along with the button.
  const [isCancelling, setIsCancelling] = useState(false);
  const path = commissionPath(brand, "statements", statementId);
  const nameOf = ({ person }: CommissionStatement) => person?.name || person?.email || t("bankDetails.unnamed");
  return (
    <StatementDrawer
      path={path}
      title={(statement) => t("statements.titleOf", { name: nameOf(statement) })}
      onClose={onClose}
      onGone={() => {
        // The drawer closes first, without waiting for the refresh of the brand's commission data.
        onClose();
        void refresh({ path: commissionPath(brand) });
      }}
      footer={(statement) =>
        (statement.canCancel || isCancelling) && (
          <>
            <Button variant="secondary" onClick={() => setIsCancelling(true)}>
              {t("statements.cancel.confirm")}
            </Button>
            {isCancelling && (
              <CancelStatementDialog
                {...{ path, statement }}
                name={nameOf(statement)}
                onClose={() => setIsCancelling(false)}
              />
            )}
          </>
        )
      }
    />
  );
}
