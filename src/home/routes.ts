import type { AppRoute } from "@/kernel/frame/route";

export const homeRoutes: AppRoute[] = [
  { path: "/", right: "signedIn", catalogues: ["home"], page: async () => (await import("./HomePage")).HomePage },
];
