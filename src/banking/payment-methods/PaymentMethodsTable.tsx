/*
 * Lists a brand's payment methods in a table with a name, a status and a connected-by column.
 * Readers get just these columns; managers also get a main action and a menu for each row. Which
 * actions a method has is decided by paymentMethodRowActions, and each action names the handler to
 * look up in the handlers prop. The table itself changes nothing.
 */
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { DataTable } from "@/kit/table/DataTable";
import type { DataTableColumn } from "@/kit/table/column";
import type { BrandPaymentMethod } from "./payment-method-service";
import { paymentMethodRowActions, type MethodAction, type PaymentMethodHandlers } from "./method-choices";
import { PaymentMethodBadges, PaymentMethodName } from "./PaymentMethodCard";

interface PaymentMethodsTableProps {
  methods: BrandPaymentMethod[];
  handlers: PaymentMethodHandlers;
  stripeConnectEnabled: boolean;
  canManage: boolean;
  canResumeOnboarding: boolean;
  /** The provider's page is being asked for. */
  isBusy: boolean;
}

/**
 * Only the keys whose translation has another name. A key not listed is its own translation key,
 * so "setup" reads continueSetup while "archive" reads archive.
 */
const LABELS: Partial<Record<MethodAction["key"], string>> = { setup: "continueSetup", default: "makeDefault" };

export function PaymentMethodsTable(props: PaymentMethodsTableProps) {
  const { methods, handlers, stripeConnectEnabled, canManage, canResumeOnboarding, isBusy } = props;
  const { t } = useTranslation("brands", { keyPrefix: "paymentMethod.methodsTable" });
  const format = useFormat();
  const { t: tStripe } = useTranslation("brands", { keyPrefix: "paymentMethod.stripeEmbedded" });
  // The finances title comes from the embedded screens' texts, so the action and the modal it
  // names share one wording.
  const labelOf = ({ key }: MethodAction) => (key === "finances" ? tStripe("financesTitle") : t(LABELS[key] ?? key));
  const columns: DataTableColumn<BrandPaymentMethod>[] = [
    {
      key: "nickname",
      title: t("method"),
      width: "minmax(240px, 2fr)",
      isMobileSummary: true,
      render: (method) => <PaymentMethodName method={method} />,
    },
    { key: "isEligible", title: t("status"), render: (method) => <PaymentMethodBadges method={method} /> },
    {
      key: "connectedByName",
      title: t("connectedBy"),
      // The dash stands for a missing name alone; a known date is still shown below it.
      render: ({ connectedByName, connectedAt }) => (
        <div>
          {connectedByName || "—"}
          {connectedAt && <p className="tw:text-sm tw:text-ink-soft">{format.day(connectedAt)}</p>}
        </div>
      ),
    },
  ];

  // Shared by both variants below, so that readers and managers see the same columns. Rows are
  // identified by the method's id, not by their position.
  const table = { "aria-label": t("title"), columns, data: methods, getRowId: ({ id }: BrandPaymentMethod) => id };
  if (!canManage) return <DataTable {...table} />;
  return (
    <DataTable
      {...table}
      actionsWidth="200px"
      getRowActions={(method) => {
        const { primary } = paymentMethodRowActions(method, stripeConnectEnabled);
        // A method may have no main action; an empty list leaves its cell without a button.
        if (!primary) return [];
        const isSetup = primary.key === "setup";
        // Someone who may manage but not resume onboarding is told that the owner finishes the
        // setup, in place of a button.
        if (isSetup && !canResumeOnboarding)
          return [{ type: "node", content: <span className="tw:text-sm tw:text-ink-soft">{t("ownerFinishes")}</span> }];
        // isBusy is one flag for the whole table, so all setup buttons show as loading together,
        // whichever was clicked. Other main actions ignore it.
        const buttonProps = { disabled: primary.disabled, isLoading: isSetup && isBusy };
        return [{ type: "button", content: labelOf(primary), buttonProps, onClick: handlers[primary.handler] }];
      }}
      rowMenu={(method) =>
        paymentMethodRowActions(method, stripeConnectEnabled).menu.map((action) => ({
          label: labelOf(action),
          disabled: action.disabled,
          variant: action.key === "archive" ? "danger" : "default",
          // Wrapped so that the handler gets this row's method, whatever the menu passes on a
          // click.
          onClick: () => handlers[action.handler](method),
        }))
      }
    />
  );
}
