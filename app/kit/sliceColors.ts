/** The colours of a pie's slices and of the marks beside their names, in the order of the slices. */
export const sliceColors = `
  #ff4d63 #f79a2e #fac402 #13d68b #46c7ed #579aea #e52ef5 #7ecdd1 #8ec21f #cddc00
  #ff4081 #ff7803 #ffeb3b #53bd03 #27c2ba #7986cb #b877e7 #1e6df1 #ec407a #00a2be
  #ff1744 #ff4d00 #ffd200 #4caf50 #26a69a #1565c0 #ab47bc #9c27b0 #f062a9 #90caf9
  #ff8a80 #ffb74d #e9d106 #9ccc65 #00b0ff #64b5f6 #ce93d8 #4dd0e1 #f48fb1 #9fa8da`
  .trim()
  .split(/\s+/);
