/** The epilogue at the stage at which the game unlocks the specializations. */
export const stagedEpilogueMission = () => ({
  status: 'Active',
  cursorposition: 8,
  final: {
    inv_openportal_endstate: 'completed',
    phasedimensionentered_1st: true,
    defeat_arjay_endstate: 'completed',
    take_object_endstate: 'completed',
  },
});

/** The tutorials that follow the story, completed. */
export const completedPostgameSet = () => ({
  status: 'completed',
  cursorposition: 3,
  missions: {
    micro_uvh_firmwaretransfertutorial: { status: 'completed' },
    micro_uvh_blackmarkettutorial: { status: 'completed' },
    micro_uvh_trueboss: { status: 'completed', exit: 'Exit' },
    micro_uvh_trait: { status: 'completed' },
  },
});
