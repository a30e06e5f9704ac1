/** What the PC answers to a request, whichever way it went. */
export interface GatewayReply<Body = Record<string, unknown>> {
  /** The PC accepted the request: neither the HTTP status nor the body says otherwise. */
  ok: boolean;
  status: number;
  /** What the route answers; every route may add what went wrong. */
  data: Body & { message?: string; error?: string };
}
