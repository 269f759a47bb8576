import { appConfig } from "@/kernel/config";

/** False in the demonstration: its lists start from examples, and what is changed there isn't sent. */
export const isWorkspaceLive = appConfig.WORKSPACE_DEMO !== "true";
