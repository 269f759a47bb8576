import type { AppRoute } from "@/kernel/frame/route";

export const bankingRoutes: AppRoute[] = [
  {
    path: "/event/:id/payment",
    right: "event.manage",
    catalogues: ["events"],
    page: async () => (await import("./event-payment/EventPaymentPage")).EventPaymentPage,
  },
];
