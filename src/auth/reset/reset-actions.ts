import { createAsyncAction } from "@/kernel/store/async-action";
import { postAttributes } from "../page/post-attributes";

interface ResetAnswer {
  success: boolean;
  message: string;
}

export interface NewPassword {
  password: string;
  repeatPassword: string;
}

const post = async (path: string, attributes: object) => (await postAttributes<ResetAnswer>(path, attributes)).data;

/** Has the platform e-mail a reset link. */
export const { RESTORE_PASSWORD } = createAsyncAction(
  "RESTORE_PASSWORD",
  (_, email: string) => () => post("auth/restore-password", { email }),
);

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
