/** Addresses outside this product. Set these to the real ones; as they stand, they lead to the simulator. */
export const PHONE_SETTINGS = {
  /** Where users support the development. */
  supportPage: '/simulator/',
  /** Where the phone app is downloaded. */
  downloadsPage: '/simulator/',
  /** The relay between phones and PCs in different networks. */
  relay: '/relay',
};

/** The relay's whole address, which a remote pairing must name letter for letter. */
export const relayEndpoint = () => new URL(PHONE_SETTINGS.relay, location.href).href.replace(/\/$/, '');
