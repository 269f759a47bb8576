/*
 * Lists the routes for banking, capital and payments, each joining a path and an access rule to a
 * `page` function that imports its component only when called. Entries made by `bankingPage` share
 * one right, two base catalogues and the frame that wraps their component. The entries written out
 * as objects get none of these, so they name their own right and whatever catalogues they need.
 */
import type { AppRoute } from "@/kernel/frame/route";

/**
 * Path and right aren't among the options, so a caller can't loosen the right that `bankingPage`
 * sets. Catalogues given here are added to the two base ones: `["vault"]` ends as `["banking",
 * "vaultSca", "vault"]`, and an empty list is the same as none.
 */
interface BankingPageOptions extends Pick<AppRoute, "catalogues" | "sample"> {
  /** For a page that has something to show without an active account. */
  hasOwnGate?: boolean;
}

/** A page below `/brand/:id/banking/`, behind the lock and drawn only for an active account. */
export const bankingPage = (
  path: string,
  load: AppRoute["page"],
  { catalogues = [], sample, hasOwnGate = false }: BankingPageOptions = {},
): AppRoute => ({
  path: `/brand/:id/banking/${path}`,
  right: "brand.banking",
  catalogues: ["banking", "vaultSca", ...catalogues],
  sample,
  async page() {
    // Both imports start at once, so the wait is that of the slower one and not the sum. If either
    // fails, `page` rejects as a whole.
    const [Page, { inBankingFrame }] = await Promise.all([load(), import("./account/BankingRouteFrame")]);
    // The frame is given the path as it is written in the table, with its parameter names:
    // `payment-batches/:batch`, not `payment-batches/3`. Changing a path's text therefore also
    // changes what the frame is told.
    return inBankingFrame(Page, path, hasOwnGate);
  },
});

/**
 * Some addresses fit two patterns: one ending in `payment-batches/new` also fits
 * `payment-batches/:batch`, and the bulk invoices have the same pair. The fixed word has to win,
 * or "new" would be read as an id. In both pairs it stands first.
 */
export const bankingRoutes: AppRoute[] = [
  {
    path: "/brand/:id/banking",
    right: "brand.banking",
    // Takes an export of the frame's module itself, so the bare address is served without going
    // through `inBankingFrame`.
    page: async () => (await import("./account/BankingRouteFrame")).ToOverview,
    sample: { unlinked: true },
  },
  // Opening an account
  {
    path: "/brand/:id/financial-setup",
    right: "brand.financialSetup",
    catalogues: ["financialProfile", "banking"],
    // `page` has to give the component, not its module, hence the named export picked after the
    // import. This route can't come from `bankingPage`, as its path lies outside `/banking/` and
    // it asks for another right.
    page: async () => (await import("./opening/FinancialProfilePage")).FinancialProfilePage,
    sample: { params: { id: "16" } },
  },

  // Home
  bankingPage("overview", async () => (await import("./home/overview/BrandBankingOverview")).BrandBankingOverview, {
    catalogues: ["vault", "vaultOrin", "financialProfile"],
    hasOwnGate: true,
  }),
  bankingPage("action-center", async () => (await import("./home/action-centre/ActionCentrePage")).ActionCentrePage, {
    hasOwnGate: true,
  }),
  bankingPage("events", async () => (await import("./home/events/BrandBankingEvents")).BrandBankingEvents, {
    catalogues: ["vault"],
    hasOwnGate: true,
  }),
  bankingPage(
    "events/:event",
    async () => (await import("./home/events/BrandBankingEventMoney")).BrandBankingEventMoney,
    {
      catalogues: ["vault", "vaultOrin", "eventOps"],
      sample: { params: { event: "101" } },
      hasOwnGate: true,
    },
  ),

  // Paying
  bankingPage("transfers", async () => (await import("./paying/transfers/TransfersPage")).BankingTransfersPage, {
    catalogues: ["vaultMoney", "vaultPayments"],
  }),
  bankingPage(
    "payment-batches",
    async () => (await import("./paying/batches/BatchesPage")).BrandBankingPaymentBatches,
    {
      catalogues: ["vaultPayments", "vaultOrin"],
    },
  ),
  bankingPage(
    "payment-batches/new",
    async () => (await import("./paying/builder/BatchBuilderPage")).BrandBankingPaymentBatchBuilder,
    {
      catalogues: ["vaultPayments"],
    },
  ),
  bankingPage("payment-batches/:batch", async () => (await import("./paying/batches/BatchPage")).BatchPage, {
    catalogues: ["vaultPayments"],
    sample: { params: { batch: "3" } },
  }),
  bankingPage(
    "recurring-payments",
    async () => (await import("./paying/recurring/RecurringPaymentsPage")).RecurringPaymentsPage,
    {
      catalogues: ["vaultPayments"],
    },
  ),

  // Recipients and invoices
  bankingPage(
    "beneficiaries",
    async () => (await import("./recipients/BrandBankingBeneficiaries")).BrandBankingBeneficiaries,
  ),
  bankingPage("invoices", async () => (await import("./invoices/InvoicesPage")).InvoicesPage),

  // Cards
  bankingPage("cards", async () => (await import("./cards/CardsPage")).CardsPage, {
    catalogues: ["vaultCards", "vaultPayments"],
  }),
  bankingPage("cardholders", async () => (await import("./cards/holders/CardholdersPage")).CardholdersPage),
  bankingPage("transactions", async () => (await import("./cards/activity/CardActivityPage")).CardActivityPage, {
    catalogues: ["vaultCards", "vaultPayments"],
  }),

  // Money
  bankingPage("payment-links", async () => (await import("./money/links/PaymentLinksPage")).PaymentLinksPage, {
    catalogues: ["vaultMoney"],
  }),
  bankingPage("global-accounts", async () => (await import("./money/accounts/GlobalAccountsPage")).GlobalAccountsPage, {
    catalogues: [],
  }),
  bankingPage("statements", async () => (await import("./money/statements/StatementsPage")).StatementsPage, {
    catalogues: ["vaultPayments", "vaultMoney"],
  }),
  bankingPage("activity", async () => (await import("./money/activity/BankingActivityPage")).BankingActivityPage, {
    catalogues: ["vaultMoney"],
  }),

  // Capital
  {
    path: "/brand/:id/capital",
    right: "brand.view",
    catalogues: ["brands", "banking", "vaultSca"],
    // Outside `bankingPage`, so "banking" and "vaultSca" are listed by hand. The right is the
    // wider-sounding `brand.view`, and no banking frame is put around the page.
    page: async () => (await import("./capital/BrandCapitalCredit")).BrandCapitalCredit,
    sample: { params: { id: "16" } },
  },
  {
    path: "/capital-portal",
    right: "capitalPortal",
    catalogues: ["capitalPortal"],
    page: async () => (await import("./capital/portal/CapitalPortalProviders")).CapitalPortalProviders,
    // The menu offers it only on the product's own hosts.
    sample: { as: "capitalProvider", unlinked: true },
  },
  {
    path: "/capital-portal/:provider",
    right: "capitalPortal",
    catalogues: ["capitalPortal", "banking"],
    page: async () => (await import("./capital/portal/CapitalPortalProvider")).CapitalPortalProvider,
    sample: { as: "capitalProvider", params: { provider: "1" } },
  },
  {
    path: "/capital-portal/:provider/agreements/:agreement",
    right: "capitalPortal",
    catalogues: ["capitalPortal", "banking"],
    // The keys in `sample.params` repeat the names after the colons, so a parameter renamed in the
    // path has to be renamed there too. With these values the address reads
    // `/capital-portal/1/agreements/1`.
    page: async () => (await import("./capital/portal/CapitalPortalAgreement")).CapitalPortalAgreement,
    sample: { as: "capitalProvider", params: { provider: "1", agreement: "1" } },
  },

  // Card payments for tickets, and an event's bulk invoices
  {
    path: "/event/:id/payment",
    right: "event.manage",
    catalogues: ["events"],
    page: async () => (await import("./payment-methods/event/EventPaymentPage")).EventPaymentPage,
  },
  {
    // The wizard's notice leads here also those who may only look.
    path: "/brand/:id/payments",
    right: "brand.view",
    catalogues: ["brands", "aiAssistantSales"],
    page: async () => (await import("./payment-methods/BrandPaymentsPage")).BrandPaymentsPage,
  },
  {
    // The desktop application's onboarding ends here in the system's browser, which is signed out.
    path: "/brand/:id/stripe-connect-complete",
    for: "everyone",
    catalogues: ["brands", "auth"],
    // With `for` in place of a `right`, this page can't count on there being a user.
    page: async () => (await import("./payment-methods/connect/StripeConnectComplete")).StripeConnectComplete,
    sample: { unlinked: true },
  },
  ...["/managed-payment/:target?", "/connect/stripe/:target?"].map((path): AppRoute => ({
    path,
    right: "signedIn",
    catalogues: ["brands"],
    // The `map` makes two entries that differ in their path alone, and the spread puts them into
    // the list like the others. The question mark makes the last segment optional:
    // `/connect/stripe` fits as well as `/connect/stripe/payouts`, so the component must cope with
    // having no target.
    page: async () => (await import("./payment-methods/connect/StripeConnectEmailRedirect")).StripeConnectEmailRedirect,
    sample: { params: { target: "payouts" }, unlinked: true },
  })),
  {
    path: "/event/:id/bulk-invoices",
    right: "event.manage",
    catalogues: ["events"],
    page: async () => (await import("./bulk-invoices/EventBulkInvoices")).EventBulkInvoices,
  },
  {
    path: "/event/:id/bulk-invoices/new",
    right: "event.manage",
    catalogues: ["events"],
    // Creating and editing share one module, so opening either page loads the code of both;
    // viewing has a module of its own.
    page: async () => (await import("./bulk-invoices/invoice-form-pages")).BulkInvoiceCreatePage,
  },
  {
    path: "/event/:id/bulk-invoices/:invoice",
    right: "event.manage",
    catalogues: ["events"],
    page: async () => (await import("./bulk-invoices/BulkInvoiceViewPage")).BulkInvoiceViewPage,
    sample: { params: { invoice: "2" } },
  },
  {
    path: "/event/:id/bulk-invoices/:invoice/edit",
    right: "event.manage",
    catalogues: ["events"],
    page: async () => (await import("./bulk-invoices/invoice-form-pages")).BulkInvoiceEditPage,
    sample: { params: { invoice: "2" } },
  },
];
