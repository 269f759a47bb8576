import { apiClient } from "@/kernel/api/api-client";
import { createAsyncAction } from "@/kernel/store/async-action";

export interface ResetAnswer {
  success: boolean;
  message: string;
}

export interface NewPassword {
  password: string;
  repeatPassword: string;
}

const post = async (path: string, attributes: object): Promise<ResetAnswer> =>
  (await apiClient.post<ResetAnswer>(path, { data: { attributes } }, { skipUnauthorizedRedirect: true })).data;

/** Has the platform e-mail a reset link. */
export const { RESTORE_PASSWORD } = createAsyncAction(
  "RESTORE_PASSWORD",
  (_, email: string) => () => post("auth/restore-password", { email }),
);

// The token travels in the body, where no server's log of addresses keeps it.
export const { CHECK_RESET_PASSWORD_HASH } = createAsyncAction(
  "CHECK_RESET_PASSWORD_HASH",
  (_, query: { token?: string }) => () => post("auth/reset-password/check", query),
);

export const { RESET_PASSWORD } = createAsyncAction(
  "RESET_PASSWORD",
  (_, { attributes }: { attributes: NewPassword & { token?: string } }) =>
    () =>
      post("auth/reset-password", attributes),
);
