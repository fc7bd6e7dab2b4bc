export type PdfFailure = "encrypted" | "failed";

export class PdfError extends Error {
  override name = "PdfError";
  constructor(
    readonly kind: PdfFailure,
    message: string,
  ) {
    super(message);
  }
}

/** Tells a file that asks for a password from every other failure. */
export function pdfFailureKind(error: unknown): PdfFailure {
  if (error instanceof PdfError) return error.kind;
  return error instanceof Error && error.name === "PasswordException" ? "encrypted" : "failed";
}
